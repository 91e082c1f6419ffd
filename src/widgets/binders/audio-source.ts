import { type ObjectDirective, type WatchHandle, watch } from 'vue';

/** Participant of a call, whose sound is played by an `<audio>` element. */
export interface AudioSource {
  setAudioStream(element: HTMLElement, source: this): void;
}

const listening = new WeakMap<HTMLElement, WatchHandle>();

function listen(element: HTMLElement, source: AudioSource, field: string) {
  listening.get(element)?.stop();
  const read = () => source[field as keyof AudioSource];
  const attach = () => source.setAudioStream(element, source);
  listening.set(element, watch(read, attach, { immediate: true }));
}

/** Directive that plays a participant's sound in an element. `arg`: the participant's property that holds the sound. */
export const vVemoAudioSource: ObjectDirective<HTMLElement, AudioSource, string, string> = {
  mounted: (element, { value, arg }) => listen(element, value, arg!),
  updated(element, { value, oldValue, arg }) {
    if (value !== oldValue) listen(element, value, arg!);
  },
  unmounted: (element) => listening.get(element)?.stop(),
};
