/*
 * Reads a form with files completely into memory, with text fields and files kept apart, and turns
 * uploads that are announced as too large or that break off into refusals.
 */
import type { FastifyRequest } from 'fastify';
import { Refusal } from './refusal';

export interface ReceivedFile {
  name: string;
  bytes: Buffer;
}

export interface ReceivedForm {
  /**
   * If a field name occurs twice, the later value replaces the earlier one. Files are kept in a
   * list, so none is replaced.
   */
  fields: Record<string, string>;
  files: ReceivedFile[];
}

export async function readForm(request: FastifyRequest): Promise<ReceivedForm> {
  const { bodyLimit } = request.routeOptions;
  // Refuses before any part is read. Without the header, `Number` gives `NaN` and the comparison
  // is false; then `fileSize` below still limits each single file.
  if (Number(request.headers['content-length']) > bodyLimit) throw new Refusal(413, 'These files are too large.');
  const form: ReceivedForm = { fields: {}, files: [] };
  try {
    // `preservePath` keeps the folders in file names.
    for await (const part of request.parts({ preservePath: true, limits: { fileSize: bodyLimit } }))
      if (part.type === 'file') form.files.push({ name: part.filename, bytes: await part.toBuffer() });
      else form.fields[part.fieldname] = String(part.value);
  } catch (error) {
    // Tells a lost connection apart from other errors, such as a file above the limit, which are
    // passed on unchanged.
    if (request.raw.readableAborted) throw new Refusal(400, 'The upload broke off.');
    throw error;
  }
  return form;
}
