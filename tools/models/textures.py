"""Small tiling pictures in shades of white, that materials lay over their colours. They need python3-pil."""
import io

import numpy as np
from PIL import Image


def png(shades):
    """From 0..1, as a picture with few greys, which packs well."""
    greys = (np.clip(shades, 0, 1) * 31).round() / 31 * 255
    out = io.BytesIO()
    Image.fromarray(greys.astype(np.uint8)).convert("P", palette=Image.ADAPTIVE, colors=32).save(out, "PNG", optimize=True)
    return out.getvalue()


def clouds(size, cells, seed):
    """Soft spots that tile."""
    values = np.random.default_rng(seed).random((cells, cells))
    at = np.arange(size) * cells / size
    low = at.astype(int)
    part = (1 - np.cos((at - low) * np.pi)) / 2
    rows = values[low] * (1 - part)[:, None] + values[(low + 1) % cells] * part[:, None]
    return rows[:, low] * (1 - part) + rows[:, (low + 1) % cells] * part


def asphalt():
    size = 256
    grain = np.random.default_rng(1).random((size, size))
    return png(0.90 + 0.05 * clouds(size, 5, 2) + 0.04 * clouds(size, 19, 3) - 0.10 * (grain > 0.93) + 0.05 * (grain < 0.06))


def gravel():
    """Pebbles, each lighter towards its middle, in the dark between them."""
    size, random = 256, np.random.default_rng(10)
    shades = np.full((size, size), 0.52)
    for _ in range(1500):
        x, y, radius, shade = *random.integers(size, size=2), random.uniform(3, 8), random.uniform(0.72, 1)
        reach = np.arange(-8, 9)
        near = np.hypot(*np.meshgrid(reach, reach * random.uniform(1, 1.5))) / radius
        spot = np.ix_((y + reach) % size, (x + reach) % size)
        shades[spot] = np.where(near < 1, shade - 0.18 * near ** 2, shades[spot])
    return png(shades)


def paving():
    """Slabs of half the picture's width."""
    size = 128
    shades = 0.93 + 0.03 * clouds(size, 16, 4)
    for y in (0, 1):
        for x in (0, 1):
            shades[y * 64:y * 64 + 64, x * 64:x * 64 + 64] += (0.02, -0.02, -0.01, 0.03)[y * 2 + x]
    for joint in (0, 1, 64, 65):
        shades[joint] = shades[:, joint] = 0.74
    return png(shades)


def grass():
    size = 128
    random = np.random.default_rng(5)
    shades = 0.86 + 0.08 * clouds(size, 4, 6) + 0.05 * clouds(size, 11, 7)
    for _ in range(420):
        x, y, length, shade = random.integers(size), random.integers(size), random.integers(3, 8), random.uniform(-0.09, 0.09)
        for i in range(length):
            shades[(y + i) % size, (x + i // 3) % size] += shade
    return png(shades)


def furrows():
    """Rows of crops, four in a picture."""
    size = 128
    at = np.arange(size) / size * 8 * np.pi
    rows = 0.86 + 0.11 * np.sin(at + 0.5 * np.sin(at)) + np.zeros((size, 1))
    return png(rows + 0.06 * clouds(size, 16, 9) - 0.03)


def bricks():
    size = 128
    shades = np.full((size, size), 0.95)
    random = np.random.default_rng(8)
    for row in range(8):
        for column in range(4):
            left = column * 32 + row % 2 * 16
            shades[row * 16:row * 16 + 16, np.arange(left, left + 32) % size] = random.uniform(0.84, 1)
            shades[row * 16:row * 16 + 16, left % size] = 0.72
        shades[row * 16] = 0.72
    return png(shades)


def roof_tiles():
    size = 64
    at = np.arange(size)
    across = 0.84 + 0.16 * np.abs(np.sin(at / size * 4 * np.pi))
    down = np.where(at % 32 < 3, 0.72, 0.88 + 0.12 * (at % 32) / 32)
    return png(down[:, None] * across[None, :])
