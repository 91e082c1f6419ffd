/** A picture as red, green and blue bytes, row by row. */
export interface Raster {
  width: number;
  height: number;
  data: Uint8Array;
}

interface Size {
  width: number;
  height: number;
}

/** The largest size of a picture whose longer side may have this length. */
function fitInto({ width, height }: Size, longest: number): Size {
  const scale = Math.min(1, longest / Math.max(width, height));
  return { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) };
}

/** points in each direction that a new one is made of: more can't be seen */
const SAMPLES = 4;

/** Each new point is the average of those that it covers. */
export function shrink(picture: Raster, longest: number): Raster {
  const { width, height } = fitInto(picture, longest);
  if (width === picture.width) return picture;
  const data = new Uint8Array(width * height * 3);
  const edge = (place: number, length: number, full: number) => Math.floor((place * full) / length);
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const [left, right] = [edge(x, width, picture.width), edge(x + 1, width, picture.width)];
      const [top, bottom] = [edge(y, height, picture.height), edge(y + 1, height, picture.height)];
      const across = Math.ceil((right - left) / SAMPLES);
      const down = Math.ceil((bottom - top) / SAMPLES);
      const sums = [0, 0, 0];
      let count = 0;
      for (let row = top; row < bottom; row += down)
        for (let column = left; column < right; column += across) {
          const place = (row * picture.width + column) * 3;
          for (let colour = 0; colour < 3; colour++) sums[colour]! += picture.data[place + colour]!;
          count++;
        }
      for (let colour = 0; colour < 3; colour++) data[(y * width + x) * 3 + colour] = Math.round(sums[colour]! / count);
    }
  return { width, height, data };
}

/** Cameras store how they were held as a number from 1 to 8: from 5 on the picture lies on its side. */
const isOnSide = (orientation: number): boolean => orientation > 4;

/** Where the point of an upright picture stands in the stored one, whose last column and row are `right` and `bottom`. */
const stored: Record<number, (x: number, y: number, right: number, bottom: number) => [x: number, y: number]> = {
  2: (x, y, right) => [right - x, y],
  3: (x, y, right, bottom) => [right - x, bottom - y],
  4: (x, y, _, bottom) => [x, bottom - y],
  5: (x, y) => [y, x],
  6: (x, y, _, bottom) => [y, bottom - x],
  7: (x, y, right, bottom) => [right - y, bottom - x],
  8: (x, y, right) => [right - y, x],
};

export function setUpright(picture: Raster, orientation: number): Raster {
  const find = stored[orientation];
  if (!find) return picture;
  const isTurned = isOnSide(orientation);
  const width = isTurned ? picture.height : picture.width;
  const height = isTurned ? picture.width : picture.height;
  const data = new Uint8Array(picture.data.length);
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const [column, row] = find(x, y, picture.width - 1, picture.height - 1);
      const place = (row * picture.width + column) * 3;
      data.set(picture.data.subarray(place, place + 3), (y * width + x) * 3);
    }
  return { width, height, data };
}
