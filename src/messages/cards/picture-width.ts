import { shallowRef } from 'vue';

/** Returns the width in pixels for pictures: most of the screen's width on a phone, and 22 times the font size on wide
 *  screens. */
const reckon = () => Math.min(innerWidth * 0.78 - 20, 22 * letterSize());
const letterSize = () => Number.parseFloat(getComputedStyle(document.documentElement).fontSize) || 16;

/** Width in pixels of the pictures in a message. If CSS defined it, the rows of pictures would have to measure it, and
 *  the browser would lay out the whole conversation twice. */
export const pictureWidth = shallowRef(reckon());

addEventListener('resize', () => {
  pictureWidth.value = reckon();
});
