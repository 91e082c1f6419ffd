/*
 * Drives the document service through its HTTP interface, from uploading and listing to previews,
 * signing, downloads and video. One service serves the whole run, while each test starts with a
 * patient of its own, held in `patient`. The helpers read that variable when they are called, so
 * they work only inside a test. `upload` sends what `formOf` has built, and the tests of refused
 * or broken uploads compare `list` before and after to prove that nothing was stored.
 */
import { randomBytes } from 'node:crypto';
import { connect } from 'node:net';
import { PDFDocument, PDFName } from '@cantoo/pdf-lib';
import type { FastifyInstance } from 'fastify';
import { zipSync } from 'fflate';
import sharp from 'sharp';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import type { ImageRecord } from '../../src/documents';
import type { LabResult } from '../../src/profile/model/lab-results';
import { medicalPictures } from '../../tests/support/medical-pictures';
import { readPdf } from '../../tests/support/read-pdf';
import type { TestPatient } from '../control/contract';
import { dicomFile, PLAIN_LITTLE_ENDIAN, write } from '../demo/medical-file';
import { createService } from '../server';
import { rewritePdf } from './rewrite-pdf';

let service: FastifyInstance;
let patient: TestPatient;

beforeAll(async () => {
  service = await createService();
});
afterAll(() => service.close());
beforeEach(async () => {
  patient = (await service.inject({ method: 'POST', url: '/control/patients' })).json();
});

/**
 * A function and not a constant, because `beforeEach` replaces the patient and with it the session
 * and the key.
 */
const headers = () => ({
  'x-vemora-session': patient.session,
  'x-vemora-user-key': patient.securityKey.privateKey,
});
const get = (url: string) => service.inject({ url, headers: headers() });
const list = async (): Promise<ImageRecord[]> => (await get('/api/v1/image/where/{"isRecording":{"$ne":true}}')).json();

/**
 * `Response` turns the form into bytes. The type must come from the same `Response`, because it
 * names the boundary that separates the parts of exactly this body.
 */
async function formOf(files: Record<string, string | Uint8Array>) {
  const form = new FormData();
  form.append('category', 'Teeth');
  for (const [name, content] of Object.entries(files)) form.append('image', new File([content as BlobPart], name));
  const body = new Response(form);
  return { type: body.headers.get('content-type')!, payload: Buffer.from(await body.arrayBuffer()) };
}

async function upload(files: Record<string, string | Uint8Array>) {
  const { type, payload } = await formOf(files);
  const url = '/api/v1/saveImage';
  return service.inject({ method: 'POST', url, payload, headers: { ...headers(), 'content-type': type } });
}

test('each file becomes a document, and an archive one with all that it holds', async () => {
  const before = await list();
  // The entry `scan/` stands for the folder itself. `openArchive` drops names that end with a
  // slash, so the archive gives two images and not three.
  const archive = zipSync({
    'scan/': new Uint8Array(),
    'scan/1.jpg': Buffer.from('one'),
    'scan/2.jpg': Buffer.from('two'),
  });
  const reply = await upload({ 'Рентген.png': 'picture', 'letter.DOCX': 'words', 'scan.zip': archive });
  const records = reply.json<ImageRecord[]>();
  expect(records.map(({ docType, category, images }) => [docType, category, images.map(({ name }) => name)])).toEqual([
    ['file_image', 'Teeth', ['Рентген.png']],
    ['file_doc', 'Teeth', ['letter.DOCX']],
    ['file_image', 'Teeth', ['scan/1.jpg', 'scan/2.jpg']],
  ]);
  expect(await list()).toEqual([...before, ...records]);
});

test('a hospital’s disc becomes its scans, and each report', async () => {
  const slice = medicalPictures['a palette']();
  // Only scans, pictures and reports are to remain. `DICOMDIR` carries the identifier that
  // `isDirectory` looks for, and `IMAGES/IM0001` has no extension, so its name doesn't tell that
  // it is a scan. The logo lies before the scans in the archive but must come after them in the
  // record.
  const disc = zipSync({
    'README.TXT': Buffer.from('How to start the viewer'),
    DICOMDIR: dicomFile('1.2.840.10008.1.3.10', '1.2', PLAIN_LITTLE_ENDIAN, write([[4, 0x1130, 'CS', 'DISC']])),
    'VIEWER/START.EXE': Buffer.from('MZ'),
    'VIEWER/LOGO.PNG': Buffer.from('logo'),
    'IMAGES/IM0001': slice,
    'IMAGES/IM0002.DCM': slice,
    'REPORT.PDF': Buffer.from('%PDF'),
  });
  const records = (await upload({ 'disc.zip': disc })).json<ImageRecord[]>();
  expect(records.map(({ docType, images }) => [docType, ...images.map(({ name }) => name)])).toEqual([
    ['file_image', 'IMAGES/IM0001', 'IMAGES/IM0002.DCM', 'VIEWER/LOGO.PNG'],
    ['file_pdf', 'REPORT.PDF'],
  ]);
});

test('tiny, huge and broken pictures change nothing for others', async () => {
  const photograph = await sharp({ create: { width: 400, height: 200, channels: 3, background: 'red' } })
    .jpeg()
    .toBuffer();
  const tiny = await sharp({ create: { width: 1, height: 1, channels: 3, background: 'red' } })
    .jpeg()
    .toBuffer();
  // The header of this file claims a size of 30,000 by 30,000 pixels. The service draws no picture of this size, so
  // there is no preview.
  const huge = await sharp({ create: { width: 1, height: 1, channels: 3, background: 'red' } })
    .png()
    .toBuffer();
  // In a PNG, the width is stored at byte 16 and the height at byte 20. The claimed 900 million
  // pixels exceed the 210 million that `pictures.ts` opens.
  huge.writeUInt32BE(30_000, 16);
  huge.writeUInt32BE(30_000, 20);
  const files = { 'tiny.jpg': tiny, 'huge.png': huge, 'broken.dcm': medicalPictures['a palette']().subarray(0, 500) };
  // The four previews are requested at once, and the round is repeated, so that a failure while
  // drawing one file has many chances to disturb its neighbours.
  for (let time = 0; time < 20; time++) {
    const records = (await upload({ ...files, 'photograph.jpg': photograph })).json<ImageRecord[]>();
    const small = records.map(({ _id, images: [file] }) => get(`/api/v1/imageFile/${_id}/${file!._id}/x/thumbnail`));
    expect((await Promise.all(small)).map(({ statusCode }) => statusCode)).toEqual([200, 404, 404, 200]);
  }
});

/**
 * The first password opens the document and the second is the owner's. With an empty first one,
 * any reader can open the file although it is encrypted.
 */
const protect = (password: string) => (pdf: Uint8Array) => rewritePdf(pdf, '--encrypt', password, 'owner', '256', '--');

test.each<[string, (pdf: Uint8Array) => Uint8Array | Promise<Uint8Array>, number]>([
  ['protected document can be signed when it opens without a password', protect(''), 200],
  ['protected document is refused when it asks for one', protect('secret'), 400],
  ['document without its end can be signed', (pdf) => pdf.subarray(0, Buffer.from(pdf).lastIndexOf('xref\n0')), 200],
])('a %s', async (_name, change, status) => {
  const plain = await PDFDocument.create();
  // The widths tell the pages apart. Page 2, 200 wide, is replaced by one of 50, so 100, 50, 300
  // proves both the place and the order.
  for (const width of [100, 200, 300]) plain.addPage([width, 100]);
  // Random bytes can't be compressed, so a scan left in the file would push it over the limit
  // checked at the end.
  const scan = plain.context.register(plain.context.stream(randomBytes(100_000)));
  plain.getPage(1).node.set(PDFName.of('Contents'), scan);
  // Without object streams, the file ends with a plain table that starts with `xref`, followed by
  // a zero. The third case searches for this text to cut off the table and all that follows it.
  const stored = await change(await plain.save({ useObjectStreams: false }));
  const changed = await PDFDocument.create();
  changed.addPage([50, 100]);
  const [record] = (await upload({ 'consent.pdf': stored })).json<ImageRecord[]>();
  const payload = {
    customFile: await changed.saveAsBase64({ dataUri: true }),
    pagesNumbers: [2],
    imageId: record!._id,
    privateKey: patient.securityKey.privateKey,
  };
  const reply = await service.inject({ method: 'POST', url: '/mergePages', headers: headers(), payload });
  expect(reply.statusCode).toBe(status);
  if (status !== 200) return;
  const { file } = reply.json<{ file: string }>();
  expect((await PDFDocument.load(file)).getPages().map((page) => page.getWidth())).toEqual([100, 50, 300]);
  // The file must be small: when a page is removed, its scan of 100,000 bytes must be removed from the file too, not
  // only the page that shows it.
  expect(file.length).toBeLessThan(100_000);
});

// Apart from the first, each case sends a good picture along with the refused file. The unchanged
// list shows that an upload is stored as a whole or not at all.
test.each<[string, Record<string, string>]>([
  ['no file', {}],
  ['a page', { 'knee.jpg': 'picture', 'page.html': '<script></script>' }],
  ['a broken archive', { 'knee.jpg': 'picture', 'scan.zip': 'no archive' }],
  ['an empty picture', { 'knee.jpg': 'picture', 'neck.jpg': '' }],
])('%s is refused, and what came with it', async (_name, files) => {
  const before = await list();
  expect((await upload(files)).statusCode).toBe(400);
  expect(await list()).toEqual(before);
});

test('an upload that breaks off leaves nothing', async () => {
  const before = await list();
  const { type, payload } = await formOf({ 'knee.jpg': 'x'.repeat(100_000) });
  // `inject` has no connection that could break, so this test needs a real port. Port 0 lets the
  // system choose a free one.
  const { port } = new URL(await service.listen({ port: 0, host: '127.0.0.1' }));
  // The header announces the full length, but only 50,000 bytes follow, so the service is still
  // waiting for the rest when the connection ends.
  const fields = Object.entries({ ...headers(), 'content-type': type, 'content-length': payload.length });
  const socket = connect(Number(port), '127.0.0.1');
  const closed = new Promise((resolve) => socket.once('close', resolve));
  const head = fields.map(([name, value]) => `${name}: ${value}\r\n`).join('');
  socket.write(`POST /api/v1/saveImage HTTP/1.1\r\nHost: localhost\r\n${head}\r\n`);
  // The socket is destroyed in the callback, after the bytes were handed over. Destroying it right
  // after `write` could discard them.
  socket.write(payload.subarray(0, 50_000), () => socket.destroy());
  await closed;
  expect(await list()).toEqual(before);
  expect((await upload({ 'knee.jpg': 'picture' })).statusCode).toBe(200);
});

// The type follows from the name and not from the content: markup in `knee.jpg` is still sent as
// `image/jpeg`.
test.each([
  ['knee.jpg', '<html><script>alert(1)</script></html>', 'image/jpeg'],
  ['drawing.png', '<svg xmlns="http://www.w3.org/2000/svg" onload="alert(1)"/>', 'image/png'],
  ['../../home.txt', 'words', 'application/octet-stream'],
])('%s is nobody’s page, wherever it is opened', async (name, content, type) => {
  const [record] = (await upload({ [name]: content })).json<ImageRecord[]>();
  const [file] = record!.images;
  expect(file!.name).toBe(name);
  // Encoding turns the slashes of `../../home.txt` into `%2F`, so that the name stays a single
  // part of the address.
  const path = `${record!._id}/${file!._id}/${encodeURIComponent(name)}`;
  const key = patient.securityKey.privateKey;
  const download = `/api/v1/downloadFile/${path}/${patient.id}/${key}`;
  for (const reply of [await get(`/api/v1/imageFile/${path}`), await service.inject(download)]) {
    expect(reply.body).toBe(content);
    expect(reply.headers).toMatchObject({
      'content-type': type,
      'content-disposition': expect.stringMatching(/^attachment; filename\*=UTF-8''[\w.]+$/),
      'content-security-policy': expect.stringContaining('sandbox'),
      'x-content-type-options': 'nosniff',
    });
  }
  expect((await get(`/api/v1/imageFile/${path}/thumbnail`)).statusCode).toBe(404);
  expect((await service.inject(download.replace(key, 'ab'.repeat(32)))).statusCode).toBe(404);
});

test('every demo document can be read, and the medical ones be seen', async () => {
  const records = await list();
  expect(new Set(records.map(({ docType }) => docType))).toEqual(new Set(['file_image', 'file_pdf', 'file_video']));
  for (const { _id, images, docType, thumbnailSize } of records) {
    const address = `/api/v1/imageFile/${_id}/${images[0]!._id}/${encodeURIComponent(images[0]!.name)}`;
    expect((await get(address)).rawPayload.length).toBeGreaterThan(1000);
    if (docType !== 'file_image') continue;
    expect(thumbnailSize).toBeDefined();
    for (const view of ['thumbnail', 'dcmimg'])
      expect((await get(`${address}/${view}`)).rawPayload.subarray(0, 2)).toEqual(Buffer.from([0xff, 0xd8]));
  }
});

test.each(['en', 'de', 'bg'])('papers and records tell the same of the demo patient: %s', async (language) => {
  patient = (await service.inject({ method: 'POST', url: '/control/patients', payload: { language } })).json();
  const [profile] = (await service.inject(`/control/patients/${patient.id}/records/profile`)).json();
  const results = profile.labResults as LabResult[];
  const records = await list();
  const textsOf = async (name: string) => {
    const { _id, images } = records.find(({ images }) => images[0]!.name === name)!;
    const pages = await readPdf(new Uint8Array((await get(`/api/v1/imageFile/${_id}/${images[0]!._id}/x`)).rawPayload));
    return { pages, words: pages.flatMap(({ texts }) => Object.keys(texts)).join('\n') };
  };

  const { words } = await textsOf('blood-test.pdf');
  const { date } = records.find(({ images }) => images[0]!.name === 'blood-test.pdf')!;
  const values = results.filter(({ dateCreated }) => dateCreated === date).flatMap(({ values = [] }) => values);
  // Without this check, a paper whose date matches no results would pass, because the loop below
  // would have nothing to compare.
  expect(values.length).toBeGreaterThan(5);
  // The space makes sure that the number ends there: 5 isn't found in 52.
  for (const { value } of values) expect(words).toContain(`${value} `);

  const report = await textsOf('hospital-report.pdf');
  expect(report.pages).toHaveLength(3);
  for (const fact of [`${profile.firstName} ${profile.lastName}`, String(profile.birthYear), profile.allergies[0]])
    expect(report.words).toContain(fact);
});

test('a clip plays from a list of its parts', async () => {
  const clip = (await list()).find(({ docType }) => docType === 'file_video')!;
  const folder = `/api/v1/videoClipFile/${patient.id}/${clip._id}/${patient.securityKey.privateKey}/`;
  const playlist = (await service.inject(folder)).body;
  const parts = playlist.match(/[\w-]+\.(mp4|m4s)/g)!;
  expect(parts).toHaveLength(3);
  for (const part of parts) expect((await service.inject(folder + part)).statusCode).toBe(200);
  // With encoded slashes, the path arrives as the name of one part and isn't resolved beforehand.
  // It leads out of the clip's folder, so it must not be found.
  expect((await service.inject(`${folder}..%2f..%2fdocuments.ts`)).statusCode).toBe(404);
  expect((await service.inject(folder.replace(clip._id, 'gone'))).statusCode).toBe(404);
  // Reads the video as a visitor with the link of a share.
  const [share] = (await service.inject(`/control/patients/${patient.id}/records/share`)).json();
  // The id of the share takes the place of the patient's, and the key stays empty, which gives the
  // double slash.
  expect((await service.inject(`/api/v1/videoClipFile/${share._id}/${clip._id}//clip.m3u8`)).body).toBe(playlist);
});
