import { shallowRef } from 'vue';

/** Returns the width in pixels for pictures: most of the screen's width on a phone, and 22 times the font size on wide
 *  screens. */
const reckon = () => Math.min(innerWidth * 0.78 - 20, 22 * letterSize());
const letterSize = () => Number.parseFloat(getComputedStyle(document.documentElement).fontSize) || 16;

/** Width in pixels of pictures in messages. It is calculated, because measuring it would slow down the page. */
export const pictureWidth = shallowRef(reckon());

addEventListener('resize', () => {
  pictureWidth.value = reckon();
});
