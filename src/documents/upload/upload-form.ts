/** Fields of an upload, in the order in which they are sent. */
const FIELDS = ['shareId', 'description', 'type', 'date', 'is_public', 'img_info', 'category'] as const;

export type UploadFields = Partial<Record<(typeof FIELDS)[number], string | null>>;

const FORM_ID = 'imageUploadForm';

function createForm(): HTMLFormElement {
  const form = Object.assign(document.createElement('form'), {
    id: FORM_ID,
    enctype: 'multipart/form-data',
    hidden: true,
  });
  for (const name of FIELDS) form.append(Object.assign(document.createElement('input'), { type: 'hidden', name }));
  const className = 'image-file-upload';
  form.append(
    Object.assign(document.createElement('input'), { type: 'file', name: 'image', className, multiple: true }),
  );
  document.body.append(form);
  return form;
}

/** Returns the page's only upload form. Scripts of clinics find this form by its id. */
export const findUploadForm = (): HTMLFormElement =>
  document.querySelector<HTMLFormElement>(`#${FORM_ID}`) ?? createForm();

/** Returns all that the form sends: the given fields, and the files of the user's latest choice. */
export function readUploadForm(fields: UploadFields): FormData {
  const form = findUploadForm();
  for (const name of FIELDS) form.querySelector<HTMLInputElement>(`[name=${name}]`)!.value = fields[name] || '';
  return new FormData(form);
}
