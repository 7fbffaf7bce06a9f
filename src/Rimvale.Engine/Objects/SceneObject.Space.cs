namespace Rimvale.Engine;

// The object's position, rotation and scale. y points up, angles are in degrees counter-clockwise, and a larger depth is further back.
public sealed partial class SceneObject
{
    Vector2 _position;
    Vector2 _scale = Vector2.One;
    float _rotation;
    float _depth;
    Matrix3x2 _world = Matrix3x2.Identity;
    float _worldDepth;
    bool _isStale = true;

    /// <summary>The position relative to the parent.</summary>
    public Vector2 Position
    {
        get => _position;
        set
        {
            if (value == _position) return;
            _position = value;
            SpaceChanged();
        }
    }

    public float Depth
    {
        get => _depth;
        set
        {
            if (value == _depth) return;
            _depth = value;
            SpaceChanged();
            Host.TreeChanged();
        }
    }

    public float Rotation
    {
        get => _rotation;
        set
        {
            if (value == _rotation) return;
            _rotation = value;
            SpaceChanged();
        }
    }

    /// <summary>The scale along the object's own axes. A negative value mirrors the object.</summary>
    public Vector2 Scale
    {
        get => _scale;
        set
        {
            if (value == _scale) return;
            _scale = value;
            SpaceChanged();
        }
    }

    /// <summary>
    /// Changes when the object moves in the world for the first time since <see cref="WorldMatrix"/> was read. Compare it to find out
    /// whether values that were computed from the matrix are outdated.
    /// </summary>
    public int SpaceVersion { get; private set; }

    /// <summary>Transforms positions from this object's space to the world.</summary>
    public ref readonly Matrix3x2 WorldMatrix
    {
        get
        {
            if (_isStale) Recompute();
            return ref _world;
        }
    }

    /// <summary>Transforms positions from this object's space to its parent's.</summary>
    public Matrix3x2 LocalMatrix
    {
        get
        {
            var (sin, cos) = _rotation == 0 ? (0f, 1f) : MathF.SinCos(float.DegreesToRadians(_rotation));
            return new(_scale.X * cos, _scale.X * sin, -_scale.Y * sin, _scale.Y * cos, _position.X, _position.Y);
        }
    }

    public Vector2 WorldPosition
    {
        get => WorldMatrix.Translation;
        set => Position = Parent is null ? value : Parent.ToLocal(value);
    }

    public float WorldDepth
    {
        get
        {
            if (_isStale) Recompute();
            return _worldDepth;
        }
    }

    /// <summary>The angle of the object's x axis in the world, in degrees.</summary>
    public float WorldRotation
    {
        get
        {
            var world = WorldMatrix;
            return float.RadiansToDegrees(MathF.Atan2(world.M12, world.M11));
        }
        set
        {
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(value));
            var axis = new Vector2(cos, sin);
            if (Parent is not null)
            {
                // Below an object that is scaled to 0, nothing has a direction in the world.
                if (!Matrix3x2.Invert(Parent.WorldMatrix, out var inverse)) return;
                axis = Vector2.TransformNormal(axis, inverse);
            }
            if (_scale.X < 0) axis = -axis;
            Rotation = float.RadiansToDegrees(MathF.Atan2(axis.Y, axis.X));
        }
    }

    /// <summary>The object's scale in the world. y is negative if the object is mirrored.</summary>
    public Vector2 WorldScale
    {
        get
        {
            var world = WorldMatrix;
            var height = new Vector2(world.M21, world.M22).Length();
            return new(new Vector2(world.M11, world.M12).Length(), world.GetDeterminant() < 0 ? -height : height);
        }
    }

    public Vector2 ToWorld(Vector2 local) => Vector2.Transform(local, WorldMatrix);

    /// <summary>Converts a world position to this object's space. Returns (0, 0) if the object is scaled to 0.</summary>
    public Vector2 ToLocal(Vector2 world) =>
        Matrix3x2.Invert(WorldMatrix, out var inverse) ? Vector2.Transform(world, inverse) : Vector2.Zero;

    void SpaceChanged()
    {
        // Already marked as stale, and all children with it.
        if (_isStale) return;
        _isStale = true;
        SpaceVersion++;
        foreach (var child in _children) child.SpaceChanged();
    }

    void Recompute()
    {
        _world = Parent is null ? LocalMatrix : LocalMatrix * Parent.WorldMatrix;
        _worldDepth = _depth + (Parent?.WorldDepth ?? 0);
        _isStale = false;
    }

    void SetWorldMatrix(Matrix3x2 world, float worldDepth)
    {
        var parent = Parent?.WorldMatrix ?? Matrix3x2.Identity;
        if (!Matrix3x2.Invert(parent, out var inverse)) return;
        var local = world * inverse;
        var width = new Vector2(local.M11, local.M12).Length();
        var height = new Vector2(local.M21, local.M22).Length();
        Position = local.Translation;
        // An object with a width of 0 has no direction to read, so it keeps its rotation.
        if (width > 0) Rotation = float.RadiansToDegrees(MathF.Atan2(local.M12, local.M11));
        Scale = new(width, local.GetDeterminant() < 0 ? -height : height);
        Depth = worldDepth - (Parent?.WorldDepth ?? 0);
    }
}
