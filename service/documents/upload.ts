import { collection } from '../entities/kinds';
import type { ReceivedFile, ReceivedForm } from '../http/read-form';
import { Refusal } from '../http/refusal';
import { type Entity, newId, type Person } from '../world';
import { besideRequests } from './beside-requests';
import { isDirectory, isMedical } from './medical-picture';
import { type Size, smallSize } from './pictures';

/** Limit for an upload in bytes: the application's own limit, and some room for the rest of the form. */
export const MOST_BYTES = 201 * 1024 ** 2;

const kinds: [docType: string, extensions: RegExp][] = [
  ['file_pdf', /\.pdf$/i],
  ['file_doc', /\.(docx?|rtf|odt|txt)$/i],
  ['file_video', /\.(mp4|m4[apbrv]|m1v|ogg|mov|qt|webm|asf|wm[av]|avi|3gp)$/i],
  ['file_image', /\.(jpe?g|png|gif|bmp|webp|heic|tiff?|dcm)$/i],
];

/** Returns the document type of a file, or `undefined` if the file is empty or of an unknown type. */
const kindOf = ({ name, bytes }: ReceivedFile): string | undefined =>
  bytes.length === 0
    ? undefined
    : (kinds.find(([, extensions]) => extensions.test(name))?.[0] ?? (isMedical(bytes) ? 'file_image' : undefined));

const CONVERSION_TIME = 3000;

/** Returns the error for files that can't be accepted. Its text is only for the log, because the application shows its
 *  own. */
const refusal = () => new Refusal(400, 'These are no pictures and no archives of pictures.');

interface Document {
  docType: string;
  files: ReceivedFile[];
}

function documentOf(file: ReceivedFile): Document {
  const docType = kindOf(file);
  if (!docType) throw refusal();
  return { docType, files: [file] };
}

/** Returns the documents in an archive. All pictures form one document. */
async function openArchive({ bytes }: ReceivedFile): Promise<Document[]> {
  const entries = await besideRequests('openArchive', bytes).catch(() => {
    throw refusal();
  });
  const files = entries
    .map(({ name, content }) => ({ name, bytes: Buffer.from(content.buffer, content.byteOffset, content.length) }))
    .filter((file) => kindOf(file) && !isDirectory(file.bytes));
  const pictures = files.filter((file) => kindOf(file) === 'file_image');
  if (!pictures.length) return files.length ? [{ ...documentOf(files[0]!), files }] : [];
  const scans = pictures.filter((file) => isMedical(file.bytes));
  const others = files.filter((file) => !pictures.includes(file) && !/\.txt$/i.test(file.name));
  // Medical scans come first, because the first picture is the one that the patient sees in the list. A hospital's disc
  // also contains a program for viewing the scans, and the pictures of that program could otherwise come before them.
  const ordered = [...scans, ...pictures.filter((file) => !scans.includes(file))];
  return [{ docType: 'file_image', files: ordered }, ...others.map(documentOf)];
}

function addDocument(person: Person, { docType, files }: Document, fields: object, size?: Size): Entity {
  const images = files.map(({ name, bytes }) => {
    const _id = newId();
    person.files.set(_id, bytes);
    return { _id, name };
  });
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

/** Stores the files of an upload as documents. If one of the files can't be accepted, none is stored. */
export async function saveUpload(person: Person, { fields, files }: ReceivedForm): Promise<Entity[]> {
  const known = ['description', 'type', 'date', 'category'].filter((name) => fields[name]);
  const facts = Object.fromEntries(known.map((name) => [name, fields[name]]));
  const documents: Document[] = [];
  for (const file of files.filter(({ name }) => name !== ''))
    documents.push(...(/\.zip$/i.test(file.name) ? await openArchive(file) : [documentOf(file)]));
  if (documents.length === 0) throw refusal();
  const measure = ({ docType, files }: Document) => (docType === 'file_image' ? smallSize(files[0]!.bytes) : undefined);
  // Everything that can fail is done before the first document is stored.
  const sizes = await Promise.all(documents.map(measure));
  return documents.map((document, index) => addDocument(person, document, facts, sizes[index]));
}
