/** Tolerance for each colour value, because some browsers change colours slightly. */
const SHADES = 32;
const SIZE = 16;

/** Returns false if the browser falsifies the pixels of a canvas, as a protection against fingerprinting. */
export function givesTruePictures(): boolean {
  const canvas = Object.assign(document.createElement('canvas'), { width: SIZE, height: SIZE });
  const context = canvas.getContext('2d')!;
  context.fillStyle = 'rgb(200 100 50)';
  context.fillRect(0, 0, SIZE, SIZE);
  const { data } = context.getImageData(0, 0, SIZE, SIZE);
  return data.every((value, at) => Math.abs(value - [200, 100, 50, 255][at % 4]!) < SHADES);
}
