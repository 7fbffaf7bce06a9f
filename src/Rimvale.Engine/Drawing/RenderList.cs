using System.Runtime.InteropServices;
using Rectangle = Microsoft.Xna.Framework.Rectangle;

namespace Rimvale.Engine;

/// <summary>
/// Everything that is visible, in drawing order: first the sorted world, then the interface, in the order of its canvases and then of the
/// tree. The order is only rebuilt when the tree has changed.
/// </summary>
sealed class RenderList(Host host)
{
    // Sorting appends a sorted copy to this list, so a visual can be in it several times.
    readonly List<Actor> _actors = [];
    readonly List<Place> _world = [];
    readonly List<Place> _interface = [];
    readonly List<Scope> _scopes = [];
    readonly List<Camera> _cameras = [];
    Place _worldPlace;
    Place _interfacePlace;
    int _treeVersion = -1;
    int _frame;

    /// <summary>The active cameras, in the order in which they draw.</summary>
    public IReadOnlyList<Camera> Cameras
    {
        get
        {
            Refresh();
            return _cameras;
        }
    }

    /// <summary>The visuals that cameras can show, from the back to the front.</summary>
    public IEnumerable<Visual> World
    {
        get
        {
            Refresh();
            return Visuals(_worldPlace);
        }
    }

    /// <summary>The visuals on canvases, from the back to the front.</summary>
    public IEnumerable<Visual> Interface
    {
        get
        {
            Refresh();
            return Visuals(_interfacePlace);
        }
    }

    /// <summary>Draws the frame: what each camera shows, and then the interface on top.</summary>
    public void Paint(Painter painter)
    {
        Refresh();
        _frame++;
        painter.Begin();
        painter.UnitsPerPoint = host.Options.UnitsPerPoint;
        var isSeen = false;
        foreach (var camera in _cameras)
        {
            isSeen |= camera.IsOnScreen;
            if (Pass.Of(camera, host.View) is not { } pass) continue;
            painter.Begin(pass);
            if (camera.Background.A > 0) pass.Fill(painter, camera.Background);
            Paint(_worldPlace, camera.Layers, pass, painter);
        }
        if (!isSeen) PaintOnScreen(_worldPlace, View.Size.X * host.Options.UnitsPerPoint, painter);

        painter.UnitsPerPoint = 1;
        PaintOnScreen(_interfacePlace, View.Size.X, painter);
    }

    void PaintOnScreen(Place place, float width, Painter painter)
    {
        var pass = Pass.OnScreen(host.View, Matrix3x2.CreateScale(View.Size.X / width) * Matrix3x2.CreateTranslation(View.Size / 2));
        painter.Begin(pass);
        Paint(place, Layers.All, pass, painter);
    }

    void Paint(Place place, Layers layers, in Pass pass, Painter painter)
    {
        var scopes = CollectionsMarshal.AsSpan(_scopes);
        for (var i = 0; i < scopes.Length; i++) scopes[i].Refresh(i, scopes, pass);

        var seen = -1;
        var mask = 0;
        foreach (ref readonly var actor in Actors(place))
        {
            var visual = actor.Visual;
            ref readonly var scope = ref scopes[actor.Scope];
            if (!layers.Has(visual.Object.Layer) || visual.Color.A == 0 || scope.Color.A == 0 || scope.Clip.IsEmpty) continue;
            if (actor.Scope != seen)
            {
                painter.SoftEdge = default;
                if (scope.Mask != mask) ChangeMask(mask, scope.Mask, pass, painter);
                mask = scope.Mask;
                painter.SoftEdge = scope.SoftEdge;
                painter.Brush = painter.Brush with { Clip = scope.Clip, MaskDepth = scope.MaskDepth, Stencil = Stencil.Paint };
                painter.Tint = scope.Color;
                seen = actor.Scope;
            }
            painter.IsAdditive = visual.IsAdditive;
            painter.IsResting = painter.IsSteady && IsResting(visual);
            Paint(visual, painter);
        }
        painter.SoftEdge = default;
        ChangeMask(mask, 0, pass, painter);
    }

    bool IsResting(Visual visual)
    {
        var space = visual.Object.SpaceVersion;
        if (space != visual.SeenSpace) (visual.SeenSpace, visual.LastMove) = (space, _frame);
        // Another camera may have updated SeenSpace earlier in this frame, so check whether the object's last move was in this frame.
        return visual.LastMove != _frame;
    }

    void Paint(Visual visual, Painter painter)
    {
        try { visual.Paint(painter); }
        catch (Exception error) { host.Report(error, visual); }
    }

    /// <summary>Replaces the innermost active mask with another one, or with none (0). Masks that contain both stay active.</summary>
    void ChangeMask(int from, int to, in Pass pass, Painter painter)
    {
        for (; from != 0 && !IsWithin(to, from); from = MaskAbove(from))
        {
            painter.Brush = painter.Brush with { Clip = _scopes[from].Clip, MaskDepth = _scopes[from].MaskDepth, Stencil = Stencil.Close };
            pass.Fill(painter, Color.White);
        }
        if (to == from) return;

        ChangeMask(from, MaskAbove(to), pass, painter);
        OpenMask(_scopes[to], pass, painter);
    }

    void OpenMask(in Scope scope, in Pass pass, Painter painter)
    {
        var mask = scope.MaskHere!;
        painter.Tint = Color.White;
        painter.IsAdditive = false;
        painter.Brush = painter.Brush with { Clip = scope.Clip, MaskDepth = scope.MaskDepth - 1, Stencil = Stencil.Open };
        if (mask.IsInverse)
        {
            pass.Fill(painter, Color.White);
            painter.Brush = painter.Brush with { MaskDepth = scope.MaskDepth, Stencil = Stencil.Close };
        }
        var components = mask.Object.Components;
        for (var i = 0; i < components.Count; i++)
            if (components[i] is Visual { IsActiveInHierarchy: true } shape)
                Paint(shape, painter);
    }

    bool IsWithin(int mask, int outer)
    {
        while (mask != 0 && mask != outer) mask = MaskAbove(mask);
        return mask == outer;
    }

    int MaskAbove(int mask) => _scopes[_scopes[mask].Parent].Mask;

    ReadOnlySpan<Actor> Actors(Place place) => CollectionsMarshal.AsSpan(_actors).Slice(place.First, place.Count);

    IEnumerable<Visual> Visuals(Place place) => _actors.GetRange(place.First, place.Count).Select(static actor => actor.Visual);

    void Refresh()
    {
        if (_treeVersion == host.TreeVersion) return;
        _treeVersion = host.TreeVersion;
        _actors.Clear();
        _world.Clear();
        _interface.Clear();
        _cameras.Clear();
        _scopes.Clear();
        _scopes.Add(default);

        for (var i = 0; i < host.Scenes.Open.Count; i++) Visit(host.Scenes.Open[i].Root, scope: 0, canvas: null);
        Visit(host.Scenes.Persistent.Root, scope: 0, canvas: null);
        _worldPlace = Sort(_world, 0);
        _interfacePlace = Sort(_interface, 0);
        // Cameras that render to a picture come first, because sprites may show the picture.
        _cameras.Sort(static (a, b) => a.IsOnScreen != b.IsOnScreen ? a.IsOnScreen.CompareTo(b.IsOnScreen) : a.Order.CompareTo(b.Order));
    }

    /// <summary>Collects the visuals and cameras on an object and below it.</summary>
    /// <param name="it">The object.</param>
    /// <param name="scope">The index of the scope that colours, clips and masks the object.</param>
    /// <param name="canvas">The order of the canvas that the object is on. Null in the world and in sorting groups, where visuals are
    /// sorted.</param>
    void Visit(SceneObject it, int scope, int? canvas)
    {
        if (!it.IsActiveInHierarchy) return;
        var (group, mask, area) = ((SortingGroup?)null, (Mask?)null, (Area?)null);
        var components = it.Components;
        for (var i = 0; i < components.Count; i++)
        {
            var component = components[i];
            if (!component.IsActiveInHierarchy) continue;
            switch (component)
            {
                case Camera camera: _cameras.Add(camera); break;
                case Canvas { Order: var order }: canvas = order; break;
                case SortingGroup found: group = found; break;
                case Mask found: mask = found; break;
                case Area found: area = found; break;
                case Tint tint: scope = AddScope(new Scope(scope) { Tint = tint }); break;
            }
        }

        var around = canvas;
        var first = _world.Count;
        if (group is not null) canvas = null;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not Visual { IsActiveInHierarchy: true } visual) continue;
            visual.Area = area;
            if (mask is not { ShowsShape: false }) Add(visual, scope, canvas);
        }

        var window = area is { ClipsContent: true } ? area : null;
        if (mask is not null || window is not null) scope = AddScope(new Scope(scope) { MaskHere = mask, Window = window });
        for (var i = 0; i < it.Children.Count; i++) Visit(it.Children[i], scope, canvas);
        if (group is not null) Add(Sort(_world, first), group.SortingLayer, group.SortingOrder, it.WorldDepth, around);
    }

    int AddScope(in Scope scope)
    {
        _scopes.Add(scope);
        return _scopes.Count - 1;
    }

    void Add(Visual visual, int scope, int? canvas)
    {
        _actors.Add(new Actor(visual, scope));
        Add(new Place { First = _actors.Count - 1, Count = 1 }, visual.SortingLayer, visual.SortingOrder, visual.Object.WorldDepth, canvas);
    }

    void Add(Place place, string layer, int order, float depth, int? canvas)
    {
        if (canvas is { } canvasOrder) _interface.Add(place with { Order = canvasOrder, Turn = _interface.Count });
        else _world.Add(place with { Layer = NumberOf(layer), Order = order, Depth = depth, Turn = _world.Count });
    }

    int NumberOf(string layer)
    {
        var layers = host.Options.SortingLayers;
        for (var i = 0; i < layers.Count; i++)
            if (layers[i] == layer)
                return i;
        host.Report(new KeyNotFoundException($"There is no sorting layer \"{layer}\"."), this);
        return 0;
    }

    /// <summary>
    /// Sorts the entries of a list from an index on, and appends their visuals in drawing order to <see cref="_actors"/>. Removes these
    /// entries from the list, and returns a single one for all of them.
    /// </summary>
    Place Sort(List<Place> places, int from)
    {
        var sorted = CollectionsMarshal.AsSpan(places)[from..];
        // Most of the time, the tree is already in drawing order.
        for (var i = 1; i < sorted.Length; i++)
        {
            if (sorted[i - 1].CompareTo(sorted[i]) < 0) continue;
            sorted.Sort();
            break;
        }
        var first = _actors.Count;
        foreach (ref readonly var place in sorted)
            for (var i = 0; i < place.Count; i++)
                _actors.Add(_actors[place.First + i]);
        places.RemoveRange(from, places.Count - from);
        return new Place { First = first, Count = _actors.Count - first };
    }

    readonly record struct Actor(Visual Visual, int Scope);

    /// <summary>
    /// A visual or a group of visuals, with the values that decide its position in the drawing order. <see cref="First"/> and
    /// <see cref="Count"/> are its range in <see cref="_actors"/>.
    /// </summary>
    readonly record struct Place : IComparable<Place>
    {
        public int First { get; init; }

        public int Count { get; init; }

        public int Layer { get; init; }

        public int Order { get; init; }

        public float Depth { get; init; }

        /// <summary>The position in tree order. It decides between visuals with the same layer, order and depth.</summary>
        public int Turn { get; init; }

        public int CompareTo(Place other) =>
            Layer != other.Layer ? Layer.CompareTo(other.Layer)
            : Order != other.Order ? Order.CompareTo(other.Order)
            : Depth != other.Depth ? other.Depth.CompareTo(Depth)
            : Turn.CompareTo(other.Turn);
    }

    /// <summary>The tint, clipping and mask of a part of the tree. The first scope contains all others and has no effect.</summary>
    struct Scope(int parent)
    {
        public readonly int Parent = parent;

        public Tint? Tint { get; init; }

        public Mask? MaskHere { get; init; }

        public Area? Window { get; init; }

        public Color Color { get; private set; }

        public Rectangle Clip { get; private set; }

        public (float From, float To) SoftEdge { get; private set; }

        /// <summary>The index of the innermost mask's scope, or 0 without a mask.</summary>
        public int Mask { get; private set; }

        public int MaskDepth { get; private set; }

        /// <summary>Computes the colour, the clipping and the mask for a pass. The parent scope must be refreshed first.</summary>
        /// <param name="number">The index of this scope.</param>
        /// <param name="scopes">All scopes.</param>
        /// <param name="pass">The pass that is about to be drawn.</param>
        public void Refresh(int number, ReadOnlySpan<Scope> scopes, in Pass pass)
        {
            if (number == 0)
            {
                Color = Color.White;
                Clip = pass.Bounds;
                return;
            }
            ref readonly var outer = ref scopes[Parent];
            Color = Tint is null ? outer.Color : outer.Color * Tint.Color;
            Clip = Window is null ? outer.Clip : Rectangle.Intersect(outer.Clip, pass.PixelsOf(Window));
            SoftEdge = Window is { SoftTop: > 0 } ? HeightsOf(Window) : outer.SoftEdge;
            Mask = MaskHere is null ? outer.Mask : number;
            MaskDepth = MaskHere is null ? outer.MaskDepth : outer.MaskDepth + 1;
        }

        static (float From, float To) HeightsOf(Area window)
        {
            var place = window.Object.WorldMatrix;
            return (Vector2.Transform(window.Max - new Vector2(0, window.SoftTop), place).Y, Vector2.Transform(window.Max, place).Y);
        }
    }
}
