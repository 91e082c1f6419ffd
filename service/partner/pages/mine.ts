/*
 * Builds the HTML for appointments that a patient already has: lists, the page of a single one,
 * and the steps to move or cancel it. Small helpers first compose plain texts for person, kind and
 * state, which are escaped when they enter the markup. The pages only draw what they are given;
 * the routes decide whether an appointment is open and whether a payment address exists. The list
 * of doctors serves the favourites.
 */
import type { DirectoryDoctor } from '../../../src/doctors';
import { sectionIcons } from '../../../src/shell/section-icons';
import { escaped } from '../../site/document';
import { type Booked, endOf } from '../appointments';
import { addressOf, doctorHead, hidden, momentText, nameOf, type Reader } from './parts';

/** Appointment together with its doctor. */
export interface Meeting extends Booked {
  /**
   * `meetingOf` fills this in and drops appointments whose doctor isn't in the directory, so
   * drawing code can rely on it.
   */
  doctor: DirectoryDoctor;
}

/**
 * GET on this address shows the appointment and POST cancels it. With `/move` appended, it leads
 * to the choice of another time.
 */
export const appointmentAddress = ({ appointment }: Booked): string => `/patient/appointments/${appointment.od_id}`;

/**
 * Cancellation is tested first, so a cancelled appointment that was never paid doesn't ask for
 * payment. The empty text means that there is nothing to report, and callers then draw nothing.
 */
function stateOf({ appointment }: Booked, { say }: Reader): string {
  if (appointment.aptCanceled) return say('cancelled');
  return appointment.videoPendingPay ? say('toBePaid') : '';
}

/** Returns a text such as "For Sofie Jensen" for a family member's appointment, and an empty text for the reader's
 *  own. */
const whoseOf = ({ share: { childId, firstName, lastName } }: Booked, { say }: Reader): string =>
  childId ? say('whose').replace('{0}', () => `${firstName} ${lastName}`) : '';

/**
 * Leaves out empty and missing parts, so no separator is left over: an empty text, "By video" and
 * `undefined` give just "By video".
 */
const joined = (...parts: (string | undefined)[]): string => parts.filter(Boolean).join(' · ');

const kindOf = (booked: Booked, reader: Reader): string => {
  const { aptClinic, aptInPerson } = booked.appointment;
  return joined(whoseOf(booked, reader), reader.say(aptInPerson ? 'visit' : 'byVideo'), aptClinic);
};

export const nothingBooked = ({ say }: Reader): string => `<div class="empty">
<svg viewBox="0 0 24 24" aria-hidden="true"><path d="${sectionIcons.calendar}"/></svg>
<strong>${escaped(say('noneMine'))}</strong>
<a class="main" href="/">${escaped(say('book'))}</a></div>`;

/**
 * `empty` is markup and is returned unchanged, so the caller must have escaped the texts in it.
 * `doctorList` differs: it takes plain text.
 */
export function meetingList(meetings: Meeting[], empty: string, reader: Reader): string {
  if (!meetings.length) return empty;
  const rows = meetings.map((meeting) => {
    const note = joined(kindOf(meeting, reader), stateOf(meeting, reader));
    return `<li><a href="${appointmentAddress(meeting)}"><span class="moment">${escaped(
      momentText(meeting.appointment.aptDate, reader),
    )}</span>${doctorHead(meeting.doctor, reader, note)}</a></li>`;
  });
  return `<ul class="list">${rows.join('\n')}</ul>`;
}

/**
 * `empty` is plain text, which is escaped and wrapped in a paragraph here.
 */
export function doctorList(doctors: DirectoryDoctor[], empty: string, reader: Reader): string {
  if (!doctors.length) return `<p class="lead">${escaped(empty)}</p>`;
  const rows = doctors.map((doctor) => `<li><a href="${addressOf(doctor)}">${doctorHead(doctor, reader)}</a></li>`);
  return `<ul class="list">${rows.join('\n')}</ul>`;
}

/**
 * Returns a plain address whose `&` aren't escaped yet; `link` in `meetingPage` does that.
 */
function calendarLink(meeting: Meeting, reader: Reader): string {
  const { appointment, doctor } = meeting;
  // Gives the compact form of a UTC time by removing hyphens, colons and the fraction of a second:
  // 2030-01-07T10:00:00.000Z becomes 20300107T100000Z.
  const utc = (time: number) => new Date(time).toISOString().replace(/[-:]|\.\d+/g, '');
  const query = {
    action: 'TEMPLATE',
    text: joined(nameOf(doctor, reader), whoseOf(meeting, reader)),
    dates: `${utc(Date.parse(appointment.aptDate))}/${utc(endOf(appointment))}`,
    location: appointment.aptClinic ?? reader.say('byVideo'),
  };
  return `https://calendar.google.com/calendar/render?${new URLSearchParams(query)}&hl=${reader.language}`;
}

/**
 * The confirming button is inside `details`, so it takes a second click to cancel. The text
 * promises something back only after payment: with a price of 45 the money, with a price of 0 the
 * consultation, and before payment nothing.
 */
function cancelling(meeting: Meeting, { say }: Reader): string {
  const { aptVideoPrice, videoPaid } = meeting.appointment;
  // If there is no price, a voucher or a subscription has paid.
  const back = videoPaid ? ` ${say(aptVideoPrice?.price ? 'moneyBack' : 'consultationBack')}` : '';
  return `<details><summary class="danger">${escaped(say('cancel'))}</summary>
<p>${escaped(say('sureToCancel') + back)}</p>
<form method="post" action="${appointmentAddress(meeting)}" data-stays><button class="danger">${escaped(say('cancelNow'))}</button></form></details>`;
}

/** Draws the summary of the new time, which the patient confirms to move the appointment. */
export function movePage(meeting: Meeting, time: string, reader: Reader): string {
  const { say } = reader;
  // The link to another time opens this address without a time, which brings back the choice. The
  // form posts the confirmed time to the same address.
  const address = `${appointmentAddress(meeting)}/move`;
  const former = momentText(meeting.appointment.aptDate, reader);
  return `${doctorHead(meeting.doctor, reader)}
<p class="moment">${escaped(momentText(time, reader))}</p>
<p>${escaped(say('insteadOf').replace('{0}', () => former))}</p>
<form method="post" action="${address}">${hidden({ time })}<button class="main">${escaped(say('moveNow'))}</button></form>
<p><a href="${address}">${escaped(say('otherTime'))}</a></p>`;
}

/** Draws the doctor, time, place and state of an appointment. */
function meetingFacts(meeting: Meeting, reader: Reader): string {
  // An empty state also ends the template below as an empty text, so no empty paragraph is drawn.
  const state = stateOf(meeting, reader);
  return `${doctorHead(meeting.doctor, reader)}
<p class="moment">${escaped(momentText(meeting.appointment.aptDate, reader))}</p>
<p>${escaped(kindOf(meeting, reader))}</p>${state && `<p class="state">${escaped(state)}</p>`}`;
}

/** Draws the page after a booking. `meeting` is missing if the page is opened again after the appointment is gone. */
export const bookedPage = (meeting: Meeting | undefined, reader: Reader): string =>
  `${meeting ? meetingFacts(meeting, reader) : ''}
<p><a class="main" href="/patient">${escaped(reader.say('mine'))}</a></p>`;

interface PageFacts {
  /** address of the patients' application */
  application: string;
  /** the doctor's code in addresses of the patients' application, such as "PETROV" */
  code: string;
  /**
   * The appointment is neither cancelled nor over. Only then does the page offer to move it,
   * cancel it or add it to a calendar.
   */
  isOpen: boolean;
  /** The appointment has just been moved. */
  isMoved: boolean;
  /** address of the payment page, if the appointment must still be paid */
  payUrl?: string;
}

export function meetingPage(
  meeting: Meeting,
  { application, code, isMoved, isOpen, payUrl }: PageFacts,
  reader: Reader,
): string {
  const { say } = reader;
  const id = meeting.appointment.od_id;
  // Escapes address and label, so callers pass both unescaped; otherwise `&` would be escaped
  // twice. `message` is inserted as it is and must be a fixed name.
  const link = (message: string, address: string, label: string) =>
    `<li><a href="${escaped(address)}" data-message="${message}">${escaped(label)}</a></li>`;
  // This form has no fields, so its GET opens the choice of times rather than a summary.
  const changes = `<div class="changes"><form action="${appointmentAddress(meeting)}/move"><button>${escaped(say('move'))}</button></form>
${cancelling(meeting, reader)}</div>`;
  // The payment link depends on `payUrl` alone, not on `isOpen`. The caller must leave it out if
  // nothing is to be paid.
  return `${isMoved ? `<p class="done" role="status">${escaped(say('moved'))}</p>` : ''}${meetingFacts(meeting, reader)}
${payUrl ? `<p><a class="main" href="${escaped(payUrl)}" data-message="ordavioPaymentRequested">${escaped(say('pay'))}</a></p>` : ''}
${isOpen ? changes : ''}
<ul class="links">
${link('ordavioViewConsultation', `${application}/viewdoctor/partner/${code}?appointment_id=${id}`, say('conversation'))}
${link('ordavioSendMessage', `${application}/viewdoctor/partner/${code}`, say('write'))}
${isOpen ? link('ordavioGoogleCalendar', calendarLink(meeting, reader), say('calendar')) : ''}
</ul>`;
}
