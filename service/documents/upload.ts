import type { FastifyRequest } from 'fastify';
import { unzipSync } from 'fflate';
import { collection } from '../entities/kinds';
import { Refusal } from '../http/refusal';
import { type Entity, newId, type Person } from '../world';
import { isMedical } from './medical-picture';
import { smallPicture } from './pictures';

/** The application's own limit, and some room for the form around the files. */
export const MOST_BYTES = 201 * 1024 ** 2;

interface UploadedFile {
  name: string;
  bytes: Buffer;
}

const kinds: [docType: string, extensions: RegExp][] = [
  ['file_pdf', /\.pdf$/i],
  ['file_doc', /\.(docx?|rtf|odt|txt)$/i],
  ['file_video', /\.(mp4|m4[apbrv]|m1v|ogg|mov|qt|webm|asf|wm[av]|avi|3gp)$/i],
  ['file_image', /\.(jpe?g|png|gif|bmp|webp|heic|tiff?|dcm)$/i],
];

const kindOf = ({ name, bytes }: UploadedFile): string | undefined =>
  kinds.find(([, extensions]) => extensions.test(name))?.[0] ?? (isMedical(bytes) ? 'file_image' : undefined);

/** Larger archives would fill the memory when they are opened. */
const MOST_UNPACKED = 1024 ** 3;
const CONVERSION_TIME = 3000;

/** The text is for whoever reads the log: the application has its own. */
const refusal = () => new Refusal(400, 'These are no pictures and no archives of pictures.');

function openArchive({ bytes }: UploadedFile): UploadedFile[] {
  let size = 0;
  const isWanted = ({ name, originalSize }: { name: string; originalSize: number }) => {
    size += originalSize;
    if (size > MOST_UNPACKED) throw refusal();
    return !name.endsWith('/');
  };
  try {
    const files = Object.entries(unzipSync(bytes, { filter: isWanted }));
    return files.map(([name, content]) => ({ name, bytes: Buffer.from(content) }));
  } catch {
    throw refusal();
  }
}

/** Each file is a document; an archive is one with all its files. */
function documentOf(file: UploadedFile): { docType: string; files: UploadedFile[] } {
  const files = /\.zip$/i.test(file.name) ? openArchive(file).filter((entry) => kindOf(entry)) : [file];
  const docType = files[0] && kindOf(files[0]);
  if (!docType) throw refusal();
  return { docType, files };
}

async function addDocument(person: Person, { docType, files }: ReturnType<typeof documentOf>, fields: object) {
  const images = files.map(({ name, bytes }) => {
    const _id = newId();
    person.files.set(_id, bytes);
    return { _id, name };
  });
  const { size } = docType === 'file_image' ? await smallPicture(files[0]!.bytes) : {};
  const isVideo = docType === 'file_video';
  const records = collection(person, 'image');
  const date = new Date().toISOString();
  const record = records.add({
    date,
    ...fields,
    images,
    docType,
    ...(size && { thumbnailSize: size }),
    ...(isVideo && { videoProcessing: true }),
  });
  if (isVideo)
    setTimeout(
      () => records.find(record._id) && records.update(record, { videoProcessing: false }),
      CONVERSION_TIME,
    ).unref();
  return record;
}

export const readForm = ({ body, headers }: FastifyRequest): Promise<FormData> =>
  new Response(new Uint8Array(body as Buffer), { headers: { 'Content-Type': headers['content-type']! } }).formData();

/** Takes the form of an upload. When one file can't be taken, none is. */
export async function saveUpload(person: Person, form: FormData): Promise<Entity[]> {
  const files: UploadedFile[] = [];
  const fields: Record<string, string> = {};
  for (const [name, value] of form)
    if (typeof value !== 'string') files.push({ name: value.name, bytes: Buffer.from(await value.arrayBuffer()) });
    else if (value && ['description', 'type', 'date', 'category'].includes(name)) fields[name] = value;
  const documents = files.filter(({ name }) => name !== '').map(documentOf);
  if (documents.length === 0) throw refusal();
  const records: Entity[] = [];
  for (const document of documents) records.push(await addDocument(person, document, fields));
  return records;
}
