import { setTimeout as wait } from 'node:timers/promises';
import type { FastifyInstance } from 'fastify';
import type { PushPayload } from '../../src/shell/notifications/payloads';
import type { NewTestPatient, PatientFields, TestPatient } from '../control/contract';
import { conversationControl } from '../control/conversations';
import { testIllnesses } from '../control/illnesses';
import type { Disturbance } from '../control/traffic';
import { addConversations, addFurtherConversations } from '../demo/connections';
import { giveIllnesses } from '../demo/illnesses/write';
import { addDemoPatient, addNewcomer, awaitOwner, type SecurityRecord } from '../demo/patient';
import type { Fields } from '../entities/fields';
import { collection } from '../entities/kinds';
import { Refusal } from '../http/refusal';
import { isOfThisMachine } from '../http/this-machine';
import { sessionCookie, setSessionCookie } from '../http/visitor';
import { moveToProvider } from '../providers/people';
import { sendPage } from '../site/document';
import { handOverPage } from '../site/hand-over';
import { newId, type Patient, type World } from '../world';
import type { Feature } from '.';

const LONGEST_WAIT = 5000;
const QUICK_ANSWER = 300;

interface OfPatient {
  Params: { id: string };
}
interface OfRecord {
  Params: { id: string; kind: string; recordId: string };
  Body: Fields;
}

/** Waits until a page of the patient listens to events, because a page opens its event stream only after its start.
 *  Rejects after a few seconds. */
async function untilListening(patient: Patient): Promise<void> {
  for (let waited = 0; patient.listeners.size === 0; waited += 50) {
    if (waited > LONGEST_WAIT) throw new Refusal(409, 'No page of this patient listens to events.');
    await wait(50);
  }
}

function patientRoutes(app: FastifyInstance, world: World, known: (id: string) => Patient): void {
  app.patch<OfPatient & { Body: PatientFields }>('/control/patients/:id', ({ params, body }) => {
    const patient = known(params.id);
    Object.assign(patient, body, { customData: { ...patient.customData, ...body.customData } });
    return {};
  });
  app.delete<OfPatient>('/control/patients/:id/sessions', ({ params }) => {
    world.signOut(known(params.id));
    return {};
  });
  app.get<OfPatient>('/control/patients/:id/events', ({ params }) => known(params.id).listeners.size);
  app.post<OfPatient & { Body: PushPayload }>('/control/patients/:id/events', async ({ params, body }) => {
    const patient = known(params.id);
    await untilListening(patient);
    patient.push(body);
    return {};
  });
  app.post<OfPatient & { Body: Disturbance }>('/control/patients/:id/disturbances', ({ params, body }) => {
    known(params.id).traffic.disturbances.push(body);
    return {};
  });
  app.get<OfPatient>('/control/patients/:id/requests', ({ params }) => known(params.id).traffic.received);
}

/** Routes with which tests read and change a patient's records, as a doctor or another device would. */
function recordRoutes(app: FastifyInstance, known: (id: string) => Patient): void {
  const open = ({ id, kind, recordId }: OfRecord['Params']) => {
    const records = collection(known(id), kind);
    const record = records.find(recordId);
    if (!record) throw new Refusal(404, `There is no ${kind} ${recordId}.`);
    return { records, record };
  };
  const list = '/control/patients/:id/records/:kind';
  app.get<OfRecord>(list, ({ params }) => collection(known(params.id), params.kind).shown);
  app.post<OfRecord>(list, ({ params, body }) => collection(known(params.id), params.kind).add(body));
  app.put<OfRecord>(`${list}/:recordId`, ({ params, body }) => {
    const { records, record } = open(params);
    return records.update(record, body);
  });
  app.delete<OfRecord>(`${list}/:recordId`, ({ params }) => {
    const { records, record } = open(params);
    return { date: records.remove(record) };
  });
}

/** Routes with which tests control the service. Only requests from this machine are accepted. */
export const control: Feature = (root, world) => {
  const securityKeys = new Map<string, SecurityRecord>();
  const known = (id: string): Patient => {
    const patient = world.patients.get(id);
    if (!patient) throw new Refusal(404, `There is no patient ${id}.`);
    return patient;
  };

  root.register(async (app) => {
    app.addHook('onRequest', async (request) => {
      if (!isOfThisMachine(request)) throw new Refusal(403, 'Only for this machine.');
    });

    app.post<{ Body: NewTestPatient | undefined }>('/control/patients', (request): TestPatient => {
      const { body = {} } = request;
      const { patient, password, securityKey } = (body.isNew ? addNewcomer : addDemoPatient)(world, body.language);
      if (body.illnesses) giveIllnesses(patient, testIllnesses(body.illnesses), patient.language);
      if (body.hasLongHistory) addFurtherConversations(patient);
      if (body.conversations) addConversations(patient, body.conversations);
      patient.answerTime = body.answerTime ?? QUICK_ANSWER;
      if (body.isWaiting) awaitOwner(world, patient);
      if (body.isUnconfirmed) world.identity.user(patient.email).isConfirmed = false;
      if (body.provider) moveToProvider(world, patient, body.provider);
      securityKeys.set(patient.id, securityKey);
      const session = world.signIn(patient);
      const { id, email, language } = patient;
      return {
        id,
        email,
        password,
        language,
        session,
        cookie: { name: sessionCookie(request), value: session },
        securityKey,
      };
    });

    /** Returns the verification codes that were sent to the user with this e-mail address. First come the codes of the
     *  identity service, for example for a new password, the newest last. Then comes the code that verifies the address
     *  during registration, if there is one. */
    app.get<{ Params: { address: string } }>('/control/codes/:address', ({ params }) => {
      const address = params.address.toLowerCase();
      const { code } = world.emailCodes.get(address) ?? {};
      return [...world.identity.codesFor(address), ...(code ? [code] : [])];
    });

    /** Returns a token that signs the patient in once, as a partner's link does. */
    app.post<OfPatient>('/control/patients/:id/links', ({ params }) => {
      const token = newId();
      world.partnerLinks.set(token, { patient: known(params.id), securityKey: securityKeys.get(params.id)! });
      return { token };
    });

    /** Signs the browser in as this patient. The reply is a small page that stores the patient's security key in the
     *  browser and then opens the target address. */
    app.get<OfPatient & { Querystring: { target: string } }>(
      '/control/patients/:id/open',
      ({ params, query }, reply) => {
        const patient = known(params.id);
        const session = world.signIn(patient);
        setSessionCookie(reply, session);
        const page = handOverPage(patient, session, securityKeys.get(patient.id)!, query.target);
        return sendPage(reply, page);
      },
    );

    patientRoutes(app, world, known);
    recordRoutes(app, known);
    conversationControl(app, known);
  });
};
