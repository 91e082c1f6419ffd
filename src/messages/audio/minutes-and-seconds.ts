import { numberFormat, texts } from '../../localization';

/** Returns minutes and seconds, such as "01:05". */
export const getAudioTime = (seconds: number): string =>
  [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');

/** Returns the time for screen readers, such as "1 minute, 5 seconds". */
export function spokenTime(seconds: number): string {
  const say = (value: number, unit: string) =>
    numberFormat(texts._language, { style: 'unit', unit, unitDisplay: 'long' }).format(value);
  const [minutes, rest] = [Math.floor(seconds / 60), seconds % 60];
  const parts = [minutes > 0 && say(minutes, 'minute'), (rest > 0 || minutes === 0) && say(rest, 'second')];
  return new Intl.ListFormat(texts._language, { type: 'unit' }).format(parts.filter((part) => part !== false));
}
