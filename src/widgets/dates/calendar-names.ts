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
  // This button shows the month that it leads away from.
  if (/^(Show|Hide) year picker$/.test(name)) part.removeAttribute('aria-label');
  else if (translated !== name) part.setAttribute('aria-label', translated);
}

/** The calendar names its parts for screen readers in English only. This puts them into the user's language, also those
 *  that it draws later. Answers how to end it. */
export function translateNames(calendar: HTMLElement): () => void {
  const parts = calendar.shadowRoot!;
  // A wheel takes no other name before it is drawn.
  const translateAll = () =>
    parts.querySelectorAll('[aria-label]:not(ion-picker-column:not(.hydrated))').forEach(translate);
  const changes = new MutationObserver(translateAll);
  changes.observe(parts, { subtree: true, childList: true, attributeFilter: ['aria-label', 'class'] });
  translateAll();
  return () => changes.disconnect();
}
