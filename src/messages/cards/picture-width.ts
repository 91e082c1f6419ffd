import { shallowRef } from 'vue';

/** Most of a phone's width, and on a desktop what the eye takes in at once. */
const reckon = () => Math.min(innerWidth * 0.78 - 20, 22 * letterSize());
const letterSize = () => Number.parseFloat(getComputedStyle(document.documentElement).fontSize) || 16;

/** How wide the pictures of a message are, in pixels. One number for their place and for the rows in it: to tell the second by
 *  the first, the browser would lay out a whole conversation before its pictures are drawn, and once more after. */
export const pictureWidth = shallowRef(reckon());

addEventListener('resize', () => {
  pictureWidth.value = reckon();
});
