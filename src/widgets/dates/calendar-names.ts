import { texts } from '../../localization';

const names: Record<string, () => string> = {
  'Previous month': () => texts.previousMonth,
  'Next month': () => texts.nextMonth,
  'Select a month': () => texts.clientDateFormatMonth,
  'Select a year': () => texts.clientDateFormatYear,
  'Select an hour': () => texts.hours,
  'Select a minute': () => texts.minutes,
};

function translate(part: Element) {
  const name = part.getAttribute('aria-label')!;
  const translated = names[name]?.() ?? name.replace(/^Today(?=,)/, texts.today);
  // Removes the label that has no translation, because screen readers then read the button's text: the shown month.
  if (/^(Show|Hide) year picker$/.test(name)) part.removeAttribute('aria-label');
  else if (translated !== name) part.setAttribute('aria-label', translated);
}

/** Translates the calendar's English labels for screen readers. */
export function translateNames(calendar: HTMLElement): () => void {
  const parts = calendar.shadowRoot!;
  // A wheel of the time picker ignores a new name until the wheel is rendered. It then has the class `hydrated`.
  const translateAll = () =>
    parts.querySelectorAll('[aria-label]:not(ion-picker-column:not(.hydrated))').forEach(translate);
  const changes = new MutationObserver(translateAll);
  changes.observe(parts, { subtree: true, childList: true, attributeFilter: ['aria-label', 'class'] });
  translateAll();
  return () => changes.disconnect();
}
