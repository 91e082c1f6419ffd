/*
 * Leads a visitor from the search through a doctor's page and a review step to the booked
 * appointment. Search and doctor pages are open to visitors without an account, while review,
 * booking and confirmation need a patient. The chosen doctor, time and kind travel in the query or
 * the form, so each step looks them up and checks them again. Only the POST request books, and it
 * then redirects to a page that finds the appointment by its id.
 */
import { book } from './appointments';
import { doctorOf, findDoctors } from './doctors';
import { freeTimes, isFree } from './free-times';
import { findMeeting } from './meetings';
import { doctorPage, reviewPage, searchPage } from './pages/booking';
import { bookedPage } from './pages/mine';
import { requirePatient } from './require-patient';
import type { PartnerSite } from './site';

/**
 * Comes from the address or the form, so each value can be missing.
 */
interface Choice {
  doctor?: string;
  time?: string;
  kind?: string;
}

/** Pages from the search for a doctor to the booked appointment. */
export function bookingRoutes(site: PartnerSite): void {
  const { app, partner, reader, send } = site;

  for (const path of ['/', '/search/doctors'])
    app.get<{ Querystring: { q?: string } }>(path, (request, reply) => {
      // Without a search term, the empty string is used for the search and for the page.
      const { q = '' } = request.query;
      const readable = reader(request);
      const body = searchPage(findDoctors(q, readable), q, readable);
      return send(request, reply, { name: 'doctors', title: readable.say('book'), body });
    });

  app.get<{ Params: { id: string } }>('/doctor/:id', (request, reply) => {
    const doctor = doctorOf(request.params.id);
    const { visitor } = request;
    // A visitor who isn't signed in has no favorites, so the lookup is skipped.
    const isFavorite = visitor !== undefined && partner.favoritesOf(visitor).has(doctor.doctorId!);
    const readable = reader(request);
    const body = doctorPage(doctor, freeTimes(doctor, visitor, readable.timeZone), isFavorite, readable);
    return send(request, reply, { name: 'doctors', title: readable.say('book'), body });
  });

  app.get<{ Querystring: Choice }>('/booking', (request, reply) => {
    const patient = requirePatient(site, request, reply);
    // Without a patient the handler stops here and hands back the reply, before it reads any
    // patient data.
    if (!patient) return reply;
    const { doctor: id, kind, time = '' } = request.query;
    const doctor = doctorOf(id);
    // A missing time was turned into an empty string above and goes through the same check as a
    // time that is taken.
    if (!isFree(doctor, time, reader(request).timeZone))
      return reply.redirect(`/booking/error?doctor=${doctor.doctorId}`);
    const readable = reader(request);
    const { firstName = '', lastName = '' } = patient.records('profile')[0] as {
      firstName?: string;
      lastName?: string;
    };
    // The trim removes the space that is left over if the first or last name is missing.
    const body = reviewPage(doctor, time, `${firstName} ${lastName}`.trim(), readable, kind);
    return send(request, reply, { title: readable.say('yourAppointment'), body });
  });

  app.post<{ Body: Choice }>('/booking', (request, reply) => {
    const patient = requirePatient(site, request, reply);
    if (!patient) return reply;
    const { doctor: id, kind, time = '' } = request.body;
    const doctor = doctorOf(id);
    // Checked again although the review page did so, because the time can be taken while the
    // patient is reading that page.
    if (!isFree(doctor, time, reader(request).timeZone))
      return reply.redirect(`/booking/error?doctor=${doctor.doctorId}`, 303);
    // Only "video" leads to a video consultation. A missing or unknown kind is booked as a visit.
    const { od_id } = book(patient, doctor, { start: time, isVisit: kind !== 'video' });
    // After this redirect, reloading the confirmation page doesn't send the form again.
    return reply.redirect(`/booking/confirmed?id=${od_id}`, 303);
  });

  app.get<{ Querystring: { id?: string } }>('/booking/confirmed', (request, reply) => {
    const patient = requirePatient(site, request, reply);
    if (!patient) return reply;
    const readable = reader(request);
    const body = bookedPage(findMeeting(patient, request.query.id), readable);
    // Goes along with the page to report that the booking is complete.
    const tell = { message: 'ordavioBookingCompleted' } as const;
    return send(request, reply, { title: readable.say('booked'), body, tell });
  });

  app.get<{ Querystring: Choice }>('/booking/error', (request, reply) => {
    const { say } = reader(request);
    const doctor = doctorOf(request.query.doctor);
    // The link leads back to the doctor's page, where the free times are worked out again.
    const body = `<p><a class="main" href="/doctor/${doctor.doctorId}">${say('otherTime')}</a></p>`;
    return send(request, reply, { title: say('taken'), body });
  });
}
