import { onMounted, onUnmounted, type ShallowRef, watchEffect } from 'vue';
import { RESUME_CALL } from '..';

interface Wish {
  stream?: MediaStream;
  isSilent?: boolean;
}

const OCCASIONS = ['visibilitychange', 'pointerdown', 'keydown', RESUME_CALL];

/** Plays a stream as long as its element is mounted. Some web views pause the stream in the background, so the events
 *  in `OCCASIONS` play it again. If the browser allows no sound before the first press, the stream is muted until
 *  then. */
export function usePlayback(element: Readonly<ShallowRef<HTMLMediaElement | null>>, wish: () => Wish): void {
  const play = () => {
    const media = element.value;
    const { isSilent = false, stream = null } = wish();
    if (!media) return;
    if (media.srcObject !== stream) media.srcObject = stream;
    media.muted = isSilent;
    media.volume = isSilent ? 0 : 1;
    if (!stream) return;
    media.play().catch(({ name }: Error) => {
      if (name !== 'NotAllowedError' || isSilent) return;
      media.muted = true;
      media.play().catch(() => {});
    });
  };
  watchEffect(play, { flush: 'post' });
  onMounted(() => {
    for (const occasion of OCCASIONS) document.addEventListener(occasion, play);
  });
  onUnmounted(() => {
    for (const occasion of OCCASIONS) document.removeEventListener(occasion, play);
  });
}
