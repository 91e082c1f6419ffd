/*
 * Sends requests to a running service to test how a family's members, relatives and invitations
 * change. All tests share one service and one patient, and they run in order: later ones rely on
 * what earlier ones left behind, such as the number of members and relatives. `send` reads the
 * variable `patient` at each call, so a test can act for another account by replacing it for a
 * while.
 */
import type { FastifyInstance } from 'fastify';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Share } from '../../src/doctors';
import type { FamilyMember, PatientProfile, RelatedProfile } from '../../src/profile';
import type { TestPatient } from '../control/contract';
import { createService } from '../server';

let service: FastifyInstance;
let patient: TestPatient;

beforeAll(async () => {
  service = await createService();
  patient = (await service.inject({ method: 'POST', url: '/control/patients' })).json();
});
afterAll(() => service.close());

/**
 * A payload makes the request a POST, so even an empty object matters. `member` is the id of the
 * family member for whom the request is made; without it, the request is for the patient. Only
 * replies with status 200 are parsed, and others are returned as text.
 */
async function send(path: string, payload?: object, member = '') {
  const keys = { 'x-vemora-session': patient.session, 'x-vemora-user-key': patient.securityKey.privateKey };
  const headers = { ...keys, ...(member && { 'x-vemora-profile': member }) };
  const reply = await service.inject({ method: payload ? 'POST' : 'GET', url: `/api/v1/${path}`, payload, headers });
  return { status: reply.statusCode, body: reply.statusCode === 200 ? reply.json() : reply.body };
}

const family = async () =>
  (await send('getFamilyMembers')).body as { subAccounts: FamilyMember[]; individualAccounts: RelatedProfile[] };

const jonas = { firstName: 'Jonas', lastName: 'Jensen', relationship: 1, weight: 60, birthDate: null, sex: 1 };

test('a member has records of their own, which end with the membership', async () => {
  const { profile } = (await send('addFamilyMember', jonas)).body as { profile: PatientProfile };
  // New members are added at the end of the family list, so the last entry is Jonas.
  const { _id } = profile.familyMembers!.at(-1)!;
  // The reply to adding a member contains the patient's profile, not the new member's.
  expect(profile.userId).toBe(patient.id);
  // Only the weight differs from the stored values. The change from 60 to 62 must therefore leave
  // a single former reading, 60.
  const edited = (await send('editFamilyMember', { ...jonas, _id, weight: 62 }, _id!)).body.profile as PatientProfile;
  expect(edited).toMatchObject({ _id, userId: _id, parentId: patient.id, weight: 62, oldWeights: [{ oldValue: 60 }] });
  // Each profile in the family holds the same list, so the member's own profile must agree with
  // what the patient is told.
  expect(edited.familyMembers).toEqual((await family()).subAccounts);
  expect(edited.familyMembers!.at(-1)).toMatchObject({ _id, firstName: 'Jonas', weight: 62 });
  await send('removeFamilyMember', { _id });
  expect((await family()).subAccounts).toHaveLength(2);
  expect((await send('profile/all', undefined, _id!)).status).toBe(404);
  // Without the member's id in the headers the request is made for the patient, and the id in the
  // payload no longer belongs to a member.
  expect((await send('editFamilyMember', { ...jonas, _id })).status).toBe(400);
});

test("a member's own change reaches the family's list when the application asks for it", async () => {
  const [member] = (await family()).subAccounts;
  const [record] = (await send('profile/all', undefined, member!._id!)).body as PatientProfile[];
  // Changes the member's own record directly, because `send` only knows GET and POST.
  await service.inject({
    method: 'PUT',
    url: `/api/v1/profile/${record!._id}`,
    payload: { firstName: 'Sophie' },
    headers: { 'x-vemora-session': patient.session, 'x-vemora-profile': member!._id! },
  });
  // The empty payload makes this a POST.
  const { profile } = (await send('syncFamilyMembers', {}, member!._id!)).body as { profile: PatientProfile };
  expect(profile.familyMembers![0]).toMatchObject({ _id: member!._id, firstName: 'Sophie' });
});

test('conversations have the name that their person has now', async () => {
  const [member] = (await family()).subAccounts;
  // The set merges conversations with the same name. A single one that kept an old name would add
  // an entry and fail the comparison.
  const names = async () => {
    const shares = (await send('share/all')).body as Share[];
    return new Set(
      shares.map(({ childId, firstName }) => `${childId === member!._id ? 'hers' : 'others'}: ${firstName}`),
    );
  };
  await send('editFamilyMember', { ...member, firstName: 'Marlene' }, member!._id!);
  expect(await names()).toEqual(new Set(['hers: Marlene', 'others: Martha']));
});

test('an invitation waits, is sent again, and can be taken back', async () => {
  const email = 'nina@example.com';
  const invite = () => send('addRelatedProfile', { relationship: 5, relatedProfileEmail: email });
  await invite();
  // The first invitation is still waiting, so the same address is refused.
  expect((await invite()).status).toBe(400);
  const { relatedProfileId: userId, status } = (await family()).individualAccounts.at(-1)!;
  expect([status, (await send('sendInvitationEmail', { email })).status]).toEqual(['pending', 200]);
  await send('removeRelatedProfile', { profile: { isAccepted: false, userId, email } });
  // The one relative left was in the account before this invitation.
  expect((await family()).individualAccounts).toHaveLength(1);
  expect((await send('sendInvitationEmail', { email })).status).toBe(400);
});

test('who signs in by the link of an invitation stands in both families', async () => {
  // The invitation's mail is written to the console, so catching that output is how the test gets
  // the code in the link.
  const mail = vi.spyOn(console, 'log').mockImplementation(() => {});
  const email = 'lea@example.com';
  await send('addRelatedProfile', { relationship: 11, relatedProfileEmail: email });
  const familyInvitationCode = /familyInvitationCode=(\w+)/.exec(mail.mock.lastCall![0])![1]!;
  mail.mockRestore();
  // Three parts separated by dots, of which only the middle one is filled: the account's data as
  // base64url.
  const idtoken = `.${Buffer.from(JSON.stringify({ sub: email, email })).toString('base64url')}.`;
  const account = { email, provider: 'google', token: idtoken };
  const payload = { account, firstName: 'Lea', lastName: 'Holm' };
  // The account must exist before the sign-in, because joining the family copies the names from
  // its profile.
  await service.inject({ method: 'POST', url: '/api/v1/registerNewProfile', payload });
  const reply = await service.inject({
    method: 'POST',
    url: '/auth/google',
    headers: { 'content-type': 'application/x-www-form-urlencoded' },
    payload: new URLSearchParams({ idtoken, familyInvitationCode }).toString(),
  });
  const inviter = patient;
  expect((await family()).individualAccounts.at(-1)).toMatchObject({ firstName: 'Lea', status: 'accepted' });
  // From here on, `send` acts for Lea, with the session that her sign-in returned.
  patient = { ...patient, session: String(reply.headers['x-vemora-session']) };
  // The relationship is seen from the other side: the invitation said 11, so Lea's entry for the
  // inviter has 11 - 10 = 1.
  const child = { relatedProfileId: inviter.id, firstName: 'Martha', relationship: 1 };
  expect((await family()).individualAccounts).toMatchObject([child]);
  // Gives the shared variable back to the inviter.
  patient = inviter;
});
