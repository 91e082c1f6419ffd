import type { ImageRecord } from '../../../documents';
import { texts } from '../../../localization';
import type { ChosenDoctor } from '../../../messages';
import type { DomService } from '../../chat/dom-service';
import type { FormQuestion } from '../../model/medical-form';
import type { GivenAnswer } from './answered-question';

/** Asks for the answer. `before`: what was answered before the user took it back. `keep` takes what would be lost when they
 *  leave before they confirm it. */
type Ask = (
  chat: DomService,
  question: FormQuestion,
  before?: GivenAnswer,
  keep?: (begun: GivenAnswer) => void,
) => Promise<GivenAnswer>;

/** Choices are known by their ids, or else by their places from 0. */
const keysOf = ({ choices = [] }: FormQuestion) =>
  choices.map((choice, index) => (typeof choice === 'object' && choice.id ? choice.id : index));
const textsOf = ({ choices = [] }: FormQuestion) =>
  choices.map((choice) => (typeof choice === 'object' ? choice.text : choice));

const askOne =
  (isRange: boolean): Ask =>
  async (chat, question, before) => {
    const keys = keysOf(question);
    const chosen = keys.indexOf(before?.answerData as string) + 1 || undefined;
    const { res, text } = await chat.createButtonSelector(question, isRange, chosen);
    return { a: text, answerData: keys[res - 1], answerAction: question.answer_action };
  };

const askSeveral: Ask = async (chat, question, before) => {
  const keys = keysOf(question);
  const { noneOfTheseText = texts.noneOfThese } = question;
  const chosen = ((before?.answerData ?? []) as string[]).map((key) => keys.indexOf(key));
  const suggestions = textsOf(question).map((name) => ({ name }));
  const { positive } = await chat.askMultiChoice(suggestions, false, { chosen, noneOfTheseText });
  return {
    a: positive.map(({ name }) => name).join(', ') || noneOfTheseText,
    answerData: positive.map(({ res }) => keys[res - 1]),
    answerAction: question.answer_action,
  };
};

const askDoctor: Ask = async (chat, question, before) => {
  const doctor = await chat.selectDoctor(before?.answerData as ChosenDoctor | undefined);
  const a = [doctor.name, doctor.specialty].filter(Boolean).join(', ');
  return { a, answerData: doctor, answerAction: question.answer_action };
};

const askValue: Ask = async (chat, { answer_action: answerAction, multiselect, values = [] }, before) => {
  const { values: chosen } = (before?.answerData ?? {}) as { values?: string[] };
  const { text, values: selected } = await chat.openSelectView(values, multiselect, chosen);
  return { a: text, answerData: { values: selected }, answerAction };
};

const askFiles: Ask = async (chat, { answer_action: answerAction = 'attached_files', required }, before, keep) => {
  const { answerImages: images } = (before?.answerData ?? {}) as { answerImages?: ImageRecord[] };
  const onUpload = (answerImages: ImageRecord[]) => keep?.({ answerData: { answerImages } });
  const answerData = await chat.selectFiles({ uploadRequired: required, answerImages: images, onUpload });
  const { length } = answerData.answerImages;
  const a = length === 1 ? texts.oneAttachedFile : texts.manyAttachedFiles.replace('{count}', String(length));
  return { a, answerData, answerAction };
};

const askDate: Ask = async (chat, question, before) => {
  const { date } = (before?.answerData ?? {}) as { date?: string };
  const { answerData, text } = await chat.selectDate(date);
  return { a: text, answerData, answerAction: question.answer_action };
};

const askSignature: Ask = async (chat, { answer_action: answerAction = 'attached_signature' }, before) => {
  const { signatureData } = (before?.answerData ?? {}) as { signatureData?: { signature: string } };
  const signature = await chat.createSignatureField(signatureData?.signature);
  return { a: texts.attachedSignature, answerData: { signatureData: { signature } }, answerAction };
};

/** How each type is asked. One that isn't here only shows its text. */
export const questionTypes: Partial<Record<string, Ask>> = {
  freetext: async (chat, _question, before) => ({ a: (await chat.createTextInputPersistent(before?.a)).text }),
  multichoice: askSeveral,
  singlechoice: askOne(false),
  select_from_range: askOne(true),
  select_doctor: askDoctor,
  select_value: askValue,
  form_file_upload: askFiles,
  form_select_date: askDate,
  signature: askSignature,
};
