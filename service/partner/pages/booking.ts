/*
 * Builds the HTML that leads a patient to a booking: the doctors found, one doctor's free times,
 * and the summary to confirm. The times form and the summary hand the choice on as doctor id and
 * start time, first in a GET to `/booking`, then in a POST that adds the kind of appointment.
 * Nothing is stored here, so the form fields carry the whole state from page to page. The form
 * with times also serves to move an appointment.
 */
import type { DirectoryDoctor } from '../../../src/doctors';
import { escaped } from '../../site/document';
import { freeTimes } from '../free-times';
import { addressOf, dayText, doctorHead, hidden, momentText, type Reader, timeText } from './parts';

/** Draws the doctors who can be booked, with a search field above them. */
export function searchPage(doctors: DirectoryDoctor[], wanted: string, reader: Reader): string {
  const { say } = reader;
  const rows = doctors.map((doctor) => {
    // The first element exists: `freeTimes` goes on until it has ten days with at least one time
    // each, and without a patient it removes none of them.
    const note = `${say('next')} ${momentText(freeTimes(doctor, undefined, reader.timeZone)[0]!, reader, 'short')}`;
    return `<li><a href="${addressOf(doctor)}">${doctorHead(doctor, reader, note)}</a></li>`;
  });
  return `<p class="lead">${escaped(say('bookLead'))}</p>
<form class="search" action="/"><button aria-label="${escaped(say('search'))}"><svg viewBox="0 0 24 24" aria-hidden="true"><path d="M17.5 10.5a7 7 0 1 1-14 0 7 7 0 0 1 14 0zM15.6 15.6l4.9 4.9"/></svg></button>
<input type="search" name="q" value="${escaped(wanted)}" placeholder="${escaped(say('searchLabel'))}" aria-label="${escaped(say('searchLabel'))}" autocomplete="off" enterkeyhint="search"></form>
${
  rows.length
    ? `<ul class="list">${rows.join('\n')}</ul>`
    : `<p>${escaped(say('nobody'))}</p>
<p><a href="/" data-message="ordavioStartOver">${escaped(say('startOver'))}</a></p>`
}`;
}

/** Draws free times by day. The form sends the chosen one to `action` as "time". */
export function timesForm(times: string[], action: string, reader: Reader, fields = {}): string {
  // Days are those of the reader's time zone. The set keeps the order of first appearance, so
  // `times` must be in ascending order for the days to be so.
  const days = [...new Set(times.map((start) => dayText(start, reader)))].map((day) => {
    const buttons = times
      .filter((start) => dayText(start, reader) === day)
      .map(
        (start) =>
          `<button name="time" value="${start}" aria-label="${escaped(momentText(start, reader))}">${timeText(start, reader)}</button>`,
      );
    return `<li><h3>${escaped(day)}</h3>
<p class="times">${buttons.join('\n')}</p></li>`;
  });
  // The form is sent with GET, which replaces any query in `action`. Further values must therefore
  // come as `fields`.
  return `<h2>${escaped(reader.say('chooseTime'))}</h2>
<form action="${action}">${hidden(fields)}<ul class="days">${days.join('\n')}</ul></form>`;
}

export function doctorPage(doctor: DirectoryDoctor, times: string[], isFavorite: boolean, reader: Reader): string {
  const label = reader.say(isFavorite ? 'removeFavorite' : 'addFavorite');
  return `${doctorHead(doctor, reader)}
<form method="post" action="/favorites" data-stays>${hidden({ doctor: doctor.doctorId! })}<button class="quiet" aria-pressed="${isFavorite}">${
    isFavorite ? '♥' : '♡'
  } ${escaped(label)}</button></form>
${timesForm(times, '/booking', reader, { doctor: doctor.doctorId! })}`;
}

export function reviewPage(
  doctor: DirectoryDoctor,
  time: string,
  name: string,
  reader: Reader,
  /** kind of appointment that the patient has chosen before signing in */
  chosenKind?: string,
): string {
  const { say } = reader;
  // A visit is offered for every doctor, so the list is never empty and `kinds[0]` exists.
  const kinds = [
    ...(doctor.patientSetting?.hasVideoCalendar ? [['video', say('byVideo')]] : []),
    ['visit', say('visit')],
  ];
  // A kind that this doctor doesn't offer falls back to the first: "video" becomes "visit" without
  // a video calendar.
  const [checked] = kinds.find(([value]) => value === chosenKind) ?? kinds[0]!;
  const choices = kinds.map(
    ([value, label]) =>
      `<label><input type="radio" name="kind" value="${value}"${value === checked ? ' checked' : ''}> ${escaped(label!)}</label>`,
  );
  // The name is inserted by a function, because `replace` would interpret a `$&` in a plain
  // replacement text. Escaping comes afterwards and so covers the name too.
  return `${doctorHead(doctor, reader)}
<p class="moment">${escaped(momentText(time, reader))}</p>
<p>${escaped(say('whose').replace('{0}', () => name))}</p>
<form method="post" action="/booking">${hidden({ doctor: doctor.doctorId!, time })}
<fieldset><legend>${escaped(say('kind'))}</legend>${choices.join('\n')}</fieldset>
<button class="main">${escaped(say('confirm'))}</button></form>
<p><a href="${addressOf(doctor)}">${escaped(say('otherTime'))}</a></p>`;
}
