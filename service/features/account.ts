/*
 * Handles sign-out and the changes that patients make to their own account. The handlers write
 * directly to the request's patient or visitor, or to `world`, and have no separate step for
 * saving. Export and deletion call `requireKey` before they read or change anything.
 */
import { pageLanguage, rememberLanguage } from '../http/languages';
import { requireKey, signOut } from '../http/visitor';
import type { Feature } from '.';

const EXPORT_PAUSE = 24;
const HOUR = 3_600_000;

/** Routes for sign-out and for the settings on the options screen: language, notifications, export and deletion. */
export const account: Feature = (app, world) => {
  app.get('/m-logout', (request, reply) => {
    signOut(request, reply, world);
    return {};
  });
  app.get('/logout', (request, reply) => {
    signOut(request, reply, world);
    return reply.redirect(`/m-login/${request.url.includes('desktop=1') ? '?desktop=1' : ''}`);
  });

  app.post<{ Params: { id: string } }>('/api/v1/language/:id', (request, reply) => {
    const language = pageLanguage(request.params.id);
    if (!language) return reply.send(false);
    // On the sign-in page, nobody is signed in yet. Then only a cookie stores the language.
    if (request.visitor) request.visitor.language = language;
    rememberLanguage(reply, language);
    return reply.send(true);
  });

  app.post<{ Body: { sendNotifications: boolean } }>('/api/v1/notifications', ({ patient, body }) => {
    patient.sendNotifications = body.sendNotifications;
    return {};
  });

  app.get('/api/v1/requestExport', (request) => {
    requireKey(request);
    const { patient } = request;
    const waited = (Date.now() - patient.lastExport) / HOUR;
    // Rounds up to whole hours: 1.5 hours after the last export, 22.5 remain and `diff` is 23. A
    // refused request leaves `lastExport` unchanged, so asking again doesn't lengthen the pause.
    if (waited < EXPORT_PAUSE) return { err: true, diff: Math.ceil(EXPORT_PAUSE - waited) };
    patient.lastExport = Date.now();
    return {};
  });

  app.post<{ Body: { amazonIdentityId?: string } }>('/api/v1/removePersonalData', (request) => {
    requireKey(request);
    const { keyTable } = world.identity;
    const identity = request.body.amazonIdentityId ?? '';
    // An entry that names another patient stays. The patient is removed in either case.
    if (keyTable.get(identity)?.vemoraUserId?.S === request.patient.id) keyTable.delete(identity);
    world.remove(request.patient);
    return {};
  });
};
