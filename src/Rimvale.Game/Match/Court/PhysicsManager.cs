using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>Steps the match's physics evenly, however long the frames are.</summary>
public sealed class PhysicsManager : Component;
