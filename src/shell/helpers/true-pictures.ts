/** Some browsers change colours by a shade or two. */
const SHADES = 32;
const SIZE = 16;

/** Browsers that protect against recognition may hand out invented pixels in place of what a page has drawn, and raise no
 *  error: a known picture tells. */
export function givesTruePictures(): boolean {
  const canvas = Object.assign(document.createElement('canvas'), { width: SIZE, height: SIZE });
  const context = canvas.getContext('2d')!;
  context.fillStyle = 'rgb(200 100 50)';
  context.fillRect(0, 0, SIZE, SIZE);
  const { data } = context.getImageData(0, 0, SIZE, SIZE);
  return data.every((value, at) => Math.abs(value - [200, 100, 50, 255][at % 4]!) < SHADES);
}
