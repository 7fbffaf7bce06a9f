#:package SkiaSharp
#:package Svg.Skia
#:package SkiaSharp.NativeAssets.Linux.NoDependencies

// Makes the icons of the program and of its window from the drawings in content/art/app:
//
//     dotnet run src/MakeIcon.cs
//
// Run it from the repository's root after a drawing has changed. Icon.ico is for Rimvale.exe, Icon.bmp for the window.

using SkiaSharp;
using Svg.Skia;

const string output = "src/Rimvale";

// If the desktop is scaled, Windows needs sizes between those of the drawings.
int[] sizes = [16, 20, 24, 32, 40, 48, 64, 128, 256];

// Some programs can't read small icons in PNG format. Large ones would take too much space as bitmaps.
var images = sizes.Select(size => size > 64 ? MakePng(size) : MakeBitmap(size, isInIcon: true)).ToArray();
using (var icon = new BinaryWriter(File.Create(Path.Combine(output, "Icon.ico"))))
{
    icon.Write((short)0);
    icon.Write((short)1);
    icon.Write((short)sizes.Length);
    var offset = 6 + 16 * sizes.Length;
    foreach (var (size, image) in sizes.Zip(images))
    {
        // 0 means 256.
        icon.Write((byte)size);
        icon.Write((byte)size);
        icon.Write((short)0);
        icon.Write((short)1);
        icon.Write((short)32);
        icon.Write(image.Length);
        icon.Write(offset);
        offset += image.Length;
    }
    foreach (var image in images) icon.Write(image);
}
using (var file = new BinaryWriter(File.Create(Path.Combine(output, "Icon.bmp"))))
{
    const int headerLength = 14;
    const int infoLength = 40;
    var image = MakeBitmap(64, isInIcon: false);
    file.Write("BM"u8);
    file.Write(headerLength + image.Length);
    file.Write(0);
    file.Write(headerLength + infoLength);
    file.Write(image);
}

static SKBitmap Draw(int size)
{
    // Each drawing is fitted to the pixels of its size. For a size in between, shrink the next larger one, because enlarging looks worse.
    var drawn = ((int[])[16, 32, 64, 128, 256]).First(drawn => drawn >= size);
    using var drawing = SKSvg.CreateFromFile($"content/art/app/icon-{drawn}.svg");
    var bitmap = new SKBitmap(new(size, size, SKColorType.Bgra8888, SKAlphaType.Premul));
    bitmap.Erase(SKColors.Transparent);
    using var canvas = new SKCanvas(bitmap);
    canvas.Scale((float)size / drawn);
    canvas.DrawPicture(drawing.Picture);
    return bitmap;
}

static byte[] MakePng(int size)
{
    using var bitmap = Draw(size);
    return bitmap.Encode(SKEncodedImageFormat.Png, quality: 100).ToArray();
}

// Returns a bitmap as Windows keeps it in memory: 32 bits a pixel, the lowest row first.
static byte[] MakeBitmap(int size, bool isInIcon)
{
    using var bitmap = Draw(size);
    using var memory = new MemoryStream();
    using var writer = new BinaryWriter(memory);
    writer.Write(40);
    writer.Write(size);
    // In an icon, a mask of one bit a pixel follows, which counts as part of the height.
    writer.Write(isInIcon ? size * 2 : size);
    writer.Write((short)1);
    writer.Write((short)32);
    for (var i = 0; i < 6; i++) writer.Write(0);
    for (var y = size - 1; y >= 0; y--)
        for (var x = 0; x < size; x++)
            writer.Write((uint)bitmap.GetPixel(x, y));
    // The mask stays empty, because the pixels have their own transparency. Its rows are whole groups of 32 bits.
    if (isInIcon) writer.Write(new byte[(size + 31) / 32 * 4 * size]);
    return memory.ToArray();
}
