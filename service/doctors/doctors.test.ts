/*
 * Tests searching for doctors, connecting with them and paying them by voucher, through requests
 * to a service that runs inside the test process. All tests share one service, but each gets a new
 * patient, whose session and key go with every request that `ask` sends. Within a test the order
 * of the requests matters, because later ones rely on the connections, payments and vouchers that
 * earlier ones have left behind.
 */
import type { FastifyInstance, InjectOptions } from 'fastify';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import type { DirectoryDoctor, DoctorSearchReply, PatientLocationData, StoredShare } from '../../src/doctors';
import type { FamilyMember } from '../../src/profile';
import type { TestPatient } from '../control/contract';
import { createService } from '../server';

let service: FastifyInstance;
let patient: TestPatient;

beforeAll(async () => {
  service = await createService();
});
afterAll(() => service.close());
// A new patient starts with unchanged connections and an unchanged voucher, so no test depends on
// what another has done to them.
beforeEach(async () => {
  patient = (await service.inject({ method: 'POST', url: '/control/patients' })).json();
});

/**
 * Fails the test if the status differs from `status`. A body is parsed only for 200, so a call
 * that expects 400 or 404 checks nothing but the refusal and returns undefined.
 */
async function ask<Reply>(method: InjectOptions['method'], path: string, payload?: object, status = 200) {
  const headers = { 'x-vemora-session': patient.session, 'x-vemora-user-key': patient.securityKey.privateKey };
  const reply = await service.inject({ method, url: `/api/v1/${path}`, payload, headers });
  expect(reply.statusCode).toBe(status);
  return (status === 200 ? reply.json() : undefined) as Reply;
}

const shares = () => ask<StoredShare[]>('GET', 'share/all');

test('a doctor found by code is connected once for each person of the family', async () => {
  const doctor = await ask<DirectoryDoctor>('GET', 'findDoctor/koleva');
  await ask('GET', 'findDoctor/nobody', undefined, 404);
  const before = (await shares()).length;
  const sent = { visible: true, associatedDoctor: { doctorId: doctor.doctorId } };
  const own = await ask<StoredShare>('POST', 'connectDoctorForShare', sent);
  expect(own.associatedDoctor).toMatchObject({ status: 2, doctorName: doctor.name });
  // The stored connection goes back with its `_id`, so `connect` updates it instead of adding one.
  // Its status stays 2, and `dateStatusUpdated` changes only together with the status.
  const again = await ask<StoredShare>('POST', 'connectDoctorForShare', { ...own, delayedConnect: true });
  // The date must stay the same, because the doctor's page shows when the doctor was added.
  expect(again.associatedDoctor!.dateStatusUpdated).toBe(own.associatedDoctor!.dateStatusUpdated);
  const { subAccounts } = await ask<{ subAccounts: FamilyMember[] }>('GET', 'getFamilyMembers');
  await ask('POST', 'connectDoctorForShare', { ...sent, childId: subAccounts[0]!._id });
  await ask('POST', 'connectDoctorForShare', { ...sent, childId: 'somebody who was removed' }, 400);
  // The two new ones are the patient's own and the family member's. Neither the repeated request
  // nor the refused one adds any.
  expect((await shares()).length).toBe(before + 2);
  // The code is found in capitals too, and the reply names the account holder's connection, not
  // that of the family member.
  expect(await ask('GET', 'findDoctor/KOLEVA')).toMatchObject({ connectedShare: { _id: own._id } });
});

test('a case that a doctor has taken is no conversation with that doctor', async () => {
  const { doctorId } = await ask<DirectoryDoctor>('GET', 'findDoctor/koleva');
  const { _id } = await ask<StoredShare>('POST', 'connectDoctorForShare', { associatedDoctor: { doctorId } });
  const url = `/control/patients/${patient.id}/records/share/${_id}`;
  // Marks the connection as a question to the service, which `connectionWith` skips. The lookup by
  // doctor therefore returns an empty object, although the connection still exists.
  await service.inject({ method: 'PUT', url, payload: { isVemoraRequest: true } });
  expect(await ask('GET', 'findDoctor/koleva')).toMatchObject({ doctorId });
  expect(await ask('POST', 'getShareByDoctor/', { doctorId })).toEqual({});
});

test('a doctor learns of the patient with the first message, and never sees more than another device has chosen', async () => {
  const known = await shares();
  const sent = { dataVisibilityType: 1, profileVisible: true, associatedDoctor: { doctorId: '' } };
  const { doctorId } = await ask<DirectoryDoctor>('GET', 'findDoctor/koleva');
  sent.associatedDoctor.doctorId = doctorId;
  // With `delayedConnect` the new connection is only prepared: it has an `_id` to write to, but
  // the list of connections stays as long as before.
  const looked = await ask<StoredShare>('POST', 'connectDoctorForShare', { ...sent, delayedConnect: true });
  expect(await shares()).toHaveLength(known.length);
  expect(await ask('GET', 'findDoctor/koleva')).toMatchObject({ doctorId });
  // The first message makes the connection appear in the list, with the choices that were sent
  // when it was prepared.
  await ask('POST', 'newMessage', { shareId: looked._id, message: 'My skin itches' });
  expect((await shares()).at(-1)).toMatchObject({ _id: looked._id, dataVisibilityType: 1 });
  await ask('PUT', `share/${looked._id}`, { dataVisibilityType: 3, profileVisible: false });
  // `looked` still contains the old choices, 1 and true. Since the connection is no longer
  // prepared, `connect` drops them, and the later choices, 3 and false, remain.
  const again = await ask('POST', 'connectDoctorForShare', { ...looked, delayedConnect: true });
  expect(again).toMatchObject({ _id: looked._id, dataVisibilityType: 3, profileVisible: false });
});

test('the directory comes in pages, and everybody is on one of them and can be asked', async () => {
  const query = { doctorType: 'doctor', location: 'bg', sort: 'rating' };
  const ids: string[] = [];
  let page: DoctorSearchReply | undefined;
  do {
    // The last entry of one page tells the service where the next begins. The first request has
    // none.
    page = await ask<DoctorSearchReply>('POST', 'searchDoctors', { ...query, lastItem: page?.items.at(-1) });
    ids.push(...page.items.map(({ doctorData }) => doctorData.doctorId));
  } while (page.hasMore);
  expect(ids.length).toBeGreaterThan(40);
  // A doctor who came on two pages would make the set smaller than the list.
  expect(new Set(ids).size).toBe(ids.length);
  for (const doctorId of ids) await ask('POST', 'connectDoctorForShare', { associatedDoctor: { doctorId } });
});

// Each row holds the end of the test's title, the query and part of a name that must be among the
// results.
test.each([
  ['a name in another alphabet, its words in any order', { name: 'вебер анна' }, 'Anna Weber'],
  ['a state that doctors are licensed for', { providerFilter: { tags: { UsStateSystemTag: ['TX'] } } }, 'Grace Kim'],
  ['the name of a clinic, whatever the voucher pays', { name: 'vitosha', voucher: 'vemora-care' }, 'Vitosha'],
  ['a clinic of its own', { groupCode: 'linden', location: 'gb', voucher: 'vemora-care' }, 'Eva Linden'],
])('doctors are found by %s', async (_, query, expected) => {
  const { items } = await ask<DoctorSearchReply>('POST', 'searchDoctors', query);
  expect(items.map(({ doctorData }) => doctorData.name).join()).toContain(expected);
  // A filter that was ignored could still return the expected name, but among far more doctors.
  // The limit catches that.
  expect(items.length).toBeLessThan(15);
});

test('who has come through a clinic of its own looks for doctors where it is', async () => {
  // The country of the clinic's group wins over the one in the request: `bg` is asked for and `gb`
  // comes back.
  const { countryCode } = await ask<PatientLocationData>('GET', 'verifiedDoctorsData?countryCode=bg&groupCode=linden');
  expect(countryCode).toBe('gb');
});

test('a voucher pays what a doctor has asked for, until nothing is left', async () => {
  const [share] = await shares();
  await ask('PUT', `share/${share!._id}`, { payments: [{ id: 'asked', status: 1 }] });
  // The patient's voucher has three consultations left. The first use settles the payment that was
  // asked for, turning its status from 1 to 2, and the other two each add a payment that is
  // already settled. A fourth use is refused.
  for (let left = 3; left > 0; left--) await ask('POST', 'usePatientVoucher', { shareId: share!._id });
  expect((await shares())[0]!.payments).toMatchObject([{ id: 'asked', status: 2 }, { status: 2 }, { status: 2 }]);
  await ask('POST', 'usePatientVoucher', { shareId: share!._id }, 400);
  // A used voucher is accepted here only because the patient's own has nothing left either. Codes
  // may be typed in small letters.
  expect(await ask('POST', 'claimPatientVoucher', { code: 'health-used' })).toMatchObject({ remainingCount: 0 });
  expect(await ask('POST', 'claimPatientVoucher', { code: 'health-5' })).toMatchObject({ remainingCount: 5 });
  // A voucher that is still valid isn't replaced by a used one.
  await ask('POST', 'claimPatientVoucher', { code: 'health-used' }, 400);
  expect(await ask('GET', 'getPatientVoucher')).toMatchObject({ voucher: { voucherCode: 'HEALTH-5' } });
});
