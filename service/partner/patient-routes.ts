/*
 * Registers the pages on which patients see and change what belongs to them: appointments,
 * favourite doctors and the waiting list. Each route first asks `requirePatient` and, if there is
 * no patient, returns `reply` without doing anything else. GET routes read the state and draw it
 * with the page functions. POST routes change it and answer with a 303 redirect, so that reloading
 * the resulting page doesn't repeat the change.
 */
import { Refusal } from '../http/refusal';
import type { Patient } from '../world';
import { type Booked, bookedBy, cancel, isOver, move } from './appointments';
import { codeOf, doctorOf } from './doctors';
import { freeTimes, isFree } from './free-times';
import { findMeeting, meetingOf } from './meetings';
import { timesForm } from './pages/booking';
import {
  appointmentAddress,
  doctorList,
  type Meeting,
  meetingList,
  meetingPage,
  movePage,
  nothingBooked,
} from './pages/mine';
import { doctorHead } from './pages/parts';
import { payAddress } from './pay-address';
import { requirePatient } from './require-patient';
import type { PartnerSite } from './site';

/**
 * `time` comes from the form with free times. `isMoved` counts as set with any text that isn't
 * empty, even "false".
 */
interface OfAppointment {
  Params: { id: string };
  Querystring: { time?: string; isMoved?: string };
}

/**
 * Looks only with the given patient, so an id from the address that isn't found for them ends in a
 * 404. The same happens if the doctor isn't in the directory.
 */
function meetingBy(patient: Patient, id: string): Meeting {
  const meeting = findMeeting(patient, id);
  if (!meeting) throw new Refusal(404, 'There is no such appointment.');
  return meeting;
}

/**
 * Divides the appointments between the two lists, so each is in exactly one. One that is cancelled
 * counts as past even if its date is still to come.
 */
const isOpen = ({ appointment }: Booked) => !appointment.aptCanceled && !isOver(appointment);

/** Pages with a patient's own appointments, favourite doctors and waiting list. */
export function patientRoutes(site: PartnerSite): void {
  const { app, application, partner, reader, send, world } = site;

  // Registers one list page. `shows` selects the appointments, and `title` also decides which text
  // stands in an empty list.
  const list = (path: string, name: string, title: 'mine' | 'past', shows: (booked: Booked) => boolean) =>
    app.get(path, (request, reply) => {
      const patient = requirePatient(site, request, reply);
      if (!patient) return reply;
      const readable = reader(request);
      // `meetingOf` returns an empty list for an unknown doctor, so `flatMap` leaves such
      // appointments out.
      const meetings = bookedBy(patient).filter(shows).flatMap(meetingOf);
      const others = [
        ['/patient', 'mine'],
        ['/patient/history', 'past'],
        ['/favorites', 'favorites'],
        ['/waiting-list', 'waiting'],
      ] as const;
      const links = others
        .filter(([address]) => address !== path)
        .map(([address, word]) => `<li><a href="${address}">${readable.say(word)}</a></li>`);
      const empty = title === 'mine' ? nothingBooked(readable) : `<p class="lead">${readable.say('nonePast')}</p>`;
      const body = `${meetingList(meetings, empty, readable)}
<ul class="links">${links.join('')}</ul>`;
      return send(request, reply, { name, title: readable.say(title), body });
    });
  list('/patient', 'myAppointments', 'mine', isOpen);
  list('/patient/history', 'pastAppointments', 'past', (booked) => !isOpen(booked));

  app.get<OfAppointment>('/patient/appointments/:id', (request, reply) => {
    const patient = requirePatient(site, request, reply);
    if (!patient) return reply;
    const meeting = meetingBy(patient, request.params.id);
    const readable = reader(request);
    const facts = {
      application: application(request),
      code: codeOf(meeting.doctor.doctorId),
      isOpen: isOpen(meeting),
      isMoved: Boolean(request.query.isMoved),
      payUrl: payAddress(world, request, application(request), patient, meeting),
    };
    const body = meetingPage(meeting, facts, readable);
    return send(request, reply, { name: 'myAppointments', title: readable.say('yourAppointment'), body });
  });

  app.get<OfAppointment>('/patient/appointments/:id/move', (request, reply) => {
    const patient = requirePatient(site, request, reply);
    if (!patient) return reply;
    const meeting = meetingBy(patient, request.params.id);
    const readable = reader(request);
    const { time = '' } = request.query;
    // Without a time, `isFree` is false and the choice is drawn; a free time leads to the summary.
    // The present time must be excluded separately, because `isFree` doesn't know the patient's
    // own appointments.
    if (isFree(meeting.doctor, time, readable.timeZone) && time !== meeting.appointment.aptDate)
      return send(request, reply, { title: readable.say('moveTo'), body: movePage(meeting, time, readable) });
    // Here the patient is passed, so the times of their open appointments aren't offered.
    const times = timesForm(
      freeTimes(meeting.doctor, patient, readable.timeZone),
      `${appointmentAddress(meeting)}/move`,
      readable,
    );
    const body = `${doctorHead(meeting.doctor, readable)}${times}`;
    return send(request, reply, { title: readable.say('otherTime'), body });
  });
  app.post<{ Params: { id: string }; Body: { time?: string } }>('/patient/appointments/:id/move', (request, reply) => {
    const patient = requirePatient(site, request, reply);
    if (!patient) return reply;
    const meeting = meetingBy(patient, request.params.id);
    const { time = '' } = request.body;
    // The time is checked again, because it may have passed since the summary was drawn, and the
    // request can contain any text.
    if (!isFree(meeting.doctor, time, reader(request).timeZone)) throw new Refusal(404, 'This time is not free.');
    // If the form is sent twice, the second request finds the appointment already at this time and
    // only redirects.
    if (meeting.appointment.aptDate !== time) move(patient, meeting, time);
    return reply.redirect(`${appointmentAddress(meeting)}?isMoved=true`, 303);
  });
  app.post<OfAppointment>('/patient/appointments/:id', (request, reply) => {
    const patient = requirePatient(site, request, reply);
    if (!patient) return reply;
    const meeting = meetingBy(patient, request.params.id);
    cancel(patient, meeting);
    return reply.redirect(appointmentAddress(meeting), 303);
  });

  app.get('/favorites', (request, reply) => {
    const patient = requirePatient(site, request, reply);
    if (!patient) return reply;
    const readable = reader(request);
    // `doctorOf` throws for an id that isn't listed, so a single one in the set would make the
    // whole page fail. The POST route below therefore looks a doctor up before adding the id.
    const doctors = [...partner.favoritesOf(patient)].map(doctorOf);
    const body = doctorList(doctors, readable.say('noFavorites'), readable);
    return send(request, reply, { name: 'favorites', title: readable.say('favorites'), body });
  });
  app.post<{ Body: { doctor?: string } }>('/favorites', (request, reply) => {
    const patient = requirePatient(site, request, reply);
    if (!patient) return reply;
    const { doctorId = '' } = doctorOf(request.body.doctor);
    const favorites = partner.favoritesOf(patient);
    // `delete` tells whether the id was there, so the same request adds and removes a favourite.
    // The set is the one that the partner keeps, so nothing has to be stored afterwards.
    if (!favorites.delete(doctorId)) favorites.add(doctorId);
    return reply.redirect(`/doctor/${doctorId}`, 303);
  });

  app.get('/waiting-list', (request, reply) => {
    if (!requirePatient(site, request, reply)) return reply;
    const { say } = reader(request);
    const body = `<p class="lead">${say('noneWaiting')}</p>`;
    return send(request, reply, { name: 'waitingList', title: say('waiting'), body });
  });
}
