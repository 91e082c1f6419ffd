import { onMounted, onUnmounted, type ShallowRef, watchEffect } from 'vue';
import { RESUME_CALL } from '..';

interface Wish {
  stream?: MediaStream;
  isSilent?: boolean;
}

/** Events that play the stream again, because some web views pause it in the background. */
const OCCASIONS = ['visibilitychange', 'pointerdown', 'keydown', RESUME_CALL];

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
      // Browsers may forbid sound until the user has pressed something on the page. Until then, the stream is played
      // without sound. The first press (`pointerdown`, one of `OCCASIONS`) calls `play` again, with sound.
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
