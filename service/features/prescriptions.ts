/*
 * Handles a prescription that goes out by mail or to a pharmacy: the first route only logs it,
 * while the second calls `requireKey` before `sendToPharmacy`, whose result becomes the reply.
 */
import { requireKey } from '../http/visitor';
import { sendToPharmacy } from '../messages/pharmacy';
import type { Feature } from '.';

export const prescriptions: Feature = (app) => {
  app.post<{ Body: { email: string; prescriptionNo: string } }>('/api/v1/emailPrescription', ({ body }) => {
    // Printed to the console, because no mails are sent.
    console.log(`Prescription ${body.prescriptionNo} for ${body.email}`);
    return {};
  });

  app.post<{ Body: { prescription: object } }>('/api/v1/prescriptionToPharmacy', (request) => {
    requireKey(request);
    return sendToPharmacy(request.patient, request.body.prescription);
  });
};
