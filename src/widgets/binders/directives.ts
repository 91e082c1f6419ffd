import { type ObjectDirective, type WatchHandle, watch } from 'vue';
import { dateText, localHtml, localText } from './shown-texts';

type MaybeText = string | null | undefined;
type Directive<Value> = ObjectDirective<HTMLElement, Value>;

const onEveryRefresh = <Value>(refresh: (element: HTMLElement, value: Value) => void): Directive<Value> => ({
  mounted: (element, { value }) => refresh(element, value),
  updated: (element, { value }) => refresh(element, value),
});

/** `<span v-date="record.date" data-dateformat="FORMAT7" />` */
export const vDate = onEveryRefresh<Parameters<typeof dateText>[0]>((element, value) => {
  element.textContent = dateText(value, element.dataset.dateformat);
});

export const vLocalText = onEveryRefresh<MaybeText>((element, value) => {
  element.textContent = localText(value);
});

export const vLocalHtml = onEveryRefresh<MaybeText>((element, value) => {
  element.innerHTML = localHtml(value);
});

/** Sets and removes classes by name, and leaves all others alone. */
export const vCustomCSS = onEveryRefresh<Record<string, unknown>>((element, classes) => {
  for (const [name, isOn] of Object.entries(classes)) element.classList.toggle(name, Boolean(isOn));
});

/** Someone who is heard: a participant of a call. */
export interface AudioSource {
  setAudioStream(element: HTMLElement, source: this): void;
}

const listening = new WeakMap<HTMLElement, WatchHandle>();

function listen(element: HTMLElement, source: AudioSource, field: string) {
  listening.get(element)?.stop();
  const read = () => source[field as keyof AudioSource];
  // The call takes the function away when it closes, so it is looked up each time.
  const attach = () => source.setAudioStream(element, source);
  listening.set(element, watch(read, attach, { immediate: true }));
}

/** `<audio v-vemo-audio-source:audioStream="participant" />`: the participant attaches its sound, again whenever the
 *  named field changes. */
export const vVemoAudioSource: ObjectDirective<HTMLElement, AudioSource, string, string> = {
  mounted: (element, { value, arg }) => listen(element, value, arg!),
  updated(element, { value, oldValue, arg }) {
    if (value !== oldValue) listen(element, value, arg!);
  },
  unmounted: (element) => listening.get(element)?.stop(),
};
