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
  // The label of the button that opens the list of years is removed, because it has no translation. Screen readers then
  // read the button's own text, which is the shown month.
  if (/^(Show|Hide) year picker$/.test(name)) part.removeAttribute('aria-label');
  else if (translated !== name) part.setAttribute('aria-label', translated);
}

/** Translates the calendar's names for screen readers, which exist in English only. Parts that are rendered later are
 *  translated when they appear. Returns a function that ends the translation. */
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
