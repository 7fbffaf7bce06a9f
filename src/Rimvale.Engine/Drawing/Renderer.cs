/*
 * Draws a frame in two stages: the render list records passes, batches and vertices in the
 * painter, then Draw replays them on the graphics device. Before the recording, PreparePages gives
 * cameras that paint pictures a region on a texture page. Each pass chooses a target and a
 * transform, and its batches follow with their own clip, stencil state and texture. Masks go
 * through the same path, but change only the stencil buffer, which later batches are tested
 * against.
 */
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

namespace Rimvale.Engine;

/// <summary>The renderer that draws a host's objects with the graphics card.</summary>
sealed class Renderer : IDisposable
{
    /// <summary>The maximum number of quads per draw call. 16-bit indices can't address more vertices.</summary>
    const int MaxQuads = 16384;

    /// <summary>
    /// Nothing is culled, because a mirrored transform reverses the winding of its triangles.
    /// </summary>
    static readonly RasterizerState Flat = new() { CullMode = CullMode.None, ScissorTestEnable = true };
    static readonly BlendState NoColor = new() { ColorWriteChannels = ColorWriteChannels.None };
    static readonly VertexDeclaration Layout = new(
        new VertexElement(0, VertexElementFormat.Vector2, VertexElementUsage.Position, 0),
        new VertexElement(8, VertexElementFormat.Color, VertexElementUsage.Color, 0),
        new VertexElement(12, VertexElementFormat.Vector2, VertexElementUsage.TextureCoordinate, 0));

    readonly Host _host;
    readonly GraphicsDevice _device;
    readonly TexturePages _pages;
    readonly RenderList _renderList;
    readonly Painter _painter = new();
    readonly SpriteEffect _paint;
    readonly AlphaTestEffect _shape;
    readonly short[] _indices = new short[MaxQuads * 6];
    readonly Stencils _stencils = new();
    /// <summary>
    /// Cameras that were given a page region, kept so that PreparePages can free it once they are
    /// destroyed.
    /// </summary>
    readonly List<Camera> _painting = [];

    public Renderer(Host host, GraphicsDevice device)
    {
        _host = host;
        _device = device;
        _pages = new TexturePages(device);
        _renderList = new RenderList(host);
        _paint = new SpriteEffect(device);
        // The alpha test discards pixels with an alpha of 127 or less, so a mask takes the shape
        // of its picture and not of its quad.
        _shape = new AlphaTestEffect(device) { VertexColorEnabled = true, ReferenceAlpha = 127 };
        ReadOnlySpan<byte> corners = [0, 1, 2, 0, 2, 3];
        // Quad 1 gets 4, 5, 6, 4, 6, 7. Indices above 32767 become negative shorts, but the card
        // reads the same bits as unsigned.
        for (var i = 0; i < _indices.Length; i++) _indices[i] = (short)(i / 6 * 4 + corners[i % 6]);
    }

    /// <summary>The memory that pictures and glyphs use on the graphics card, in bytes.</summary>
    public long PageBytes => _pages.Bytes;

    public void Draw()
    {
        _host.Art.ShowOn(_pages, _host.View.PixelsPerPoint);
        _host.Art.IsInPlay = _host.Worlds.Count > 0;
        _host.Art.BeginFrame();
        // This can move a picture to another region, so it has to happen before quads are
        // recorded.
        PreparePages();
        _renderList.Paint(_painter);

        _device.RasterizerState = Flat;
        _device.SamplerStates[0] = SamplerState.LinearClamp;
        var isWindowCleared = false;
        // Runs on across passes without a reset, which requires the batches to be in the order of
        // their passes.
        var batch = 0;
        for (var i = 0; i < _painter.Passes.Length; i++)
        {
            ref readonly var pass = ref _painter.Passes[i];
            var corner = new Point(pass.Page == Pass.Screen ? 0 : TexturePages.Border);
            if (pass.Page != Pass.Screen)
            {
                _device.SetRenderTarget(_pages.Painted(pass.Page));
                _device.Clear(Microsoft.Xna.Framework.Color.Transparent);
            }
            else if (!isWindowCleared)
            {
                // The window is cleared once, so further screen passes draw over the earlier ones.
                // No picture pass may come between them, as the target isn't set again.
                _device.SetRenderTarget(null);
                _device.Clear(Microsoft.Xna.Framework.Color.Black);
                isWindowCleared = true;
            }
            // Has to follow SetRenderTarget, which resets the viewport to the whole target.
            Look(pass, corner);
            for (; batch < _painter.Batches.Length && _painter.Batches[batch].Brush.Pass == i; batch++) Draw(batch, corner);
        }
    }

    public void Dispose()
    {
        _paint.Dispose();
        _shape.Dispose();
        _pages.Dispose();
    }

    /// <summary>Makes sure that each camera that renders to a picture has a texture page of the right size.</summary>
    void PreparePages()
    {
        // Goes backwards, so that RemoveAt doesn't shift entries that are still to be checked.
        for (var i = _painting.Count - 1; i >= 0; i--)
        {
            if (!_painting[i].IsDestroyed) continue;
            Release(_painting[i].Artwork);
            _painting.RemoveAt(i);
        }
        for (var i = 0; i < _renderList.Cameras.Count; i++)
        {
            var camera = _renderList.Cameras[i];
            if (camera.Painted is not { } artwork) continue;
            var pixels = camera.Picture.Size * _host.View.PixelsPerPoint;
            // Rounds up to whole pixels: 33.5 points at 1.5 pixels per point are 50.25, so 51.
            var size = ((int)MathF.Ceiling(pixels.X), (int)MathF.Ceiling(pixels.Y));
            if (artwork.Region.IsDrawable && artwork.Pixels == size) continue;
            if (!_painting.Contains(camera)) _painting.Add(camera);
            Release(artwork);
            artwork.Pixels = size;
            artwork.Region = _pages.AddPainted(size.Item1, size.Item2);
        }
    }

    void Release(PaintedArtwork artwork)
    {
        // Artwork without a region is skipped, so this also works for a first-time camera.
        if (artwork.Region.IsDrawable) _pages.Remove(artwork.Region);
        artwork.Region = Region.None;
    }

    /// <summary>Sets the viewport and the transform of a pass.</summary>
    void Look(in Pass pass, Point corner)
    {
        _device.Viewport = new Viewport(corner.X, corner.Y, pass.Bounds.Width, pass.Bounds.Height);
        var place = pass.ToPixels;
        var toPixels = new Matrix(
            place.M11, place.M12, 0, 0,
            place.M21, place.M22, 0, 0,
            0, 0, 1, 0,
            place.M31, place.M32, 0, 1);
        _paint.TransformMatrix = toPixels;
        // SpriteEffect adds a projection from the viewport itself, but AlphaTestEffect doesn't, so
        // it is included here. It puts pixel (0, 0) at the top left.
        _shape.World = toPixels * Matrix.CreateOrthographicOffCenter(0, pass.Bounds.Width, pass.Bounds.Height, 0, 0, -1);
    }

    void Draw(int number, Point corner)
    {
        ref readonly var batch = ref _painter.Batches[number];
        var brush = batch.Brush;
        var clip = brush.Clip;
        // The scissor rectangle counts from the corner of the target, not of the viewport, so it
        // needs the same offset.
        clip.Offset(corner);
        _device.ScissorRectangle = clip;
        _device.DepthStencilState = _stencils.For(brush);
        _device.BlendState = brush.Stencil == Stencil.Paint ? BlendState.AlphaBlend : NoColor;
        Effect effect = brush.Stencil == Stencil.Paint ? _paint : _shape;
        effect.CurrentTechnique.Passes[0].Apply();
        // Set after Apply, which can replace the texture in this slot.
        _device.Textures[0] = _pages[batch.Page];

        var end = number + 1 < _painter.Batches.Length ? _painter.Batches[number + 1].FirstVertex : _painter.VertexCount;
        // A batch of 20000 quads takes two calls, with 16384 and 3616 quads. The indices start at
        // 0 each time, relative to the first vertex.
        for (var first = batch.FirstVertex; first < end; first += MaxQuads * 4)
        {
            var quads = Math.Min(MaxQuads, (end - first) / 4);
            _device.DrawUserIndexedPrimitives(
                PrimitiveType.TriangleList, _painter.Vertices, first, quads * 4, _indices, 0, quads * 2, Layout);
        }
    }

    /// <summary>The states of the stencil buffer, which counts for each pixel how many masks allow drawing there.</summary>
    sealed class Stencils
    {
        readonly Dictionary<(Stencil, int), DepthStencilState> _states = [];

        public DepthStencilState For(in Brush brush)
        {
            if (brush is { Stencil: Stencil.Paint, MaskDepth: 0 }) return DepthStencilState.None;
            if (_states.TryGetValue((brush.Stencil, brush.MaskDepth), out var state)) return state;
            // States can't be changed after their first use on the device, so each combination
            // gets its own. Open at depth 0 raises pixels from 0 to 1, Paint at depth 1 draws only
            // on those, and Close at depth 1 lowers them to 0 again.
            state = new DepthStencilState
            {
                DepthBufferEnable = false,
                StencilEnable = true,
                StencilFunction = CompareFunction.Equal,
                ReferenceStencil = brush.MaskDepth,
                StencilPass = brush.Stencil switch
                {
                    Stencil.Open => StencilOperation.Increment,
                    Stencil.Close => StencilOperation.Decrement,
                    _ => StencilOperation.Keep,
                },
            };
            _states.Add((brush.Stencil, brush.MaskDepth), state);
            return state;
        }
    }
}
