/*
 * Ties each type of question to the part of the chat that asks it. `ask` translates in both
 * directions: an earlier answer becomes the initial state of the widget, and what the user
 * confirms becomes `answerData` that can be stored. `QuestionRun` looks the type up in
 * `questionTypes`, awaits `ask` and passes the result to `inWords`, which has `say` build the text
 * from `answerData`. Choices are stored as keys instead of texts, so their wording can be made
 * anew in another language.
 */
import type { ImageRecord } from '../../../documents';
import { formatDate, scheduledDatesHelper, texts } from '../../../localization';
import type { ChosenDoctor } from '../../../messages';
import type { DomService } from '../../chat/dom-service';
import type { FormQuestion } from '../../model/medical-form';
import type { GivenAnswer } from './answered-question';
import { choiceKeys } from './question-key';

/**
 * `say` relies on the shape that `ask` of the same type returns. Its parameter is `never`, so that
 * each type can declare its own shape.
 */
interface QuestionType {
  ask(
    chat: DomService,
    question: FormQuestion,
    /** earlier answer to fill in */
    before?: GivenAnswer,
    /** stores an answer that isn't confirmed yet, so that it isn't lost if the user leaves */
    keep?: (begun: GivenAnswer) => void,
  ): Promise<GivenAnswer>;
  /** Returns the answer as a text in the current language, because it may have been given in another one. Types without
   *  this function use the text as it was given. */
  say?(question: FormQuestion, answerData: never): string | undefined;
}

const textOf = (question: FormQuestion, key: unknown): string | undefined => {
  // A key that isn't among the choices has index -1, which yields `undefined`. For a single
  // choice, `inWords` then falls back to the stored text.
  const choice = question.choices?.[choiceKeys(question).indexOf(key as string)];
  return typeof choice === 'object' ? choice.text : choice;
};

const oneOf = (isRange: boolean): QuestionType => ({
  async ask(chat, question, before, keep) {
    const keys = choiceKeys(question);
    // Places count from 1 and keys from 0: with the keys `[0, 1]`, a stored 1 becomes place 2. A
    // missing key gives -1 + 1 = 0, which turns into `undefined`, so no choice is passed on as
    // chosen.
    const chosen = keys.indexOf(before?.answerData as string) + 1 || undefined;
    const onChange = (place: number) => keep?.({ answerData: keys[place - 1] });
    const { res } = await chat.createButtonSelector(question, isRange, { chosen, onChange });
    return { answerData: keys[res - 1], answerAction: question.answer_action };
  },
  say: textOf,
});

const severalOf: QuestionType = {
  async ask(chat, question, before, keep) {
    const keys = choiceKeys(question);
    const { noneOfTheseText } = question;
    // Here `chosen` and the places in `onChange` count from 0, unlike `res` below, which counts
    // from 1. With the keys `['flu', 1, 2]`, a stored `['flu', 2]` becomes `[0, 2]`.
    const chosen = ((before?.answerData ?? []) as string[]).map((key) => keys.indexOf(key));
    const suggestions = keys.map((key) => ({ name: textOf(question, key)! }));
    const onChange = (places: number[]) => keep?.({ answerData: places.map((place) => keys[place]) });
    const { positive } = await chat.askMultiChoice(suggestions, false, { chosen, noneOfTheseText, onChange });
    return { answerData: positive.map(({ res }) => keys[res - 1]), answerAction: question.answer_action };
  },
  // Choosing nothing is an answer too: the empty list joins to an empty string, so the text for
  // none is used.
  say: (question, chosen: unknown[]) =>
    chosen.map((key) => textOf(question, key)).join(', ') || (question.noneOfTheseText ?? texts.noneOfThese),
};

const doctor: QuestionType = {
  // Takes no `keep`, so a choice is stored only once it is confirmed.
  async ask(chat, question, before) {
    const chosen = await chat.selectDoctor(before?.answerData as ChosenDoctor | undefined);
    // A doctor without a specialty is shown by name alone, without a trailing comma.
    const a = [chosen.name, chosen.specialty].filter(Boolean).join(', ');
    return { a, answerData: chosen, answerAction: question.answer_action };
  },
};

const value: QuestionType = {
  async ask(chat, { answer_action: answerAction, multiselect, values = [] }, before) {
    const { values: chosen } = (before?.answerData ?? {}) as { values?: string[] };
    const { text, values: selected } = await chat.openSelectView(values, multiselect, chosen);
    return { a: text, answerData: { values: selected }, answerAction };
  },
};

const files: QuestionType = {
  async ask(chat, { answer_action: answerAction = 'attached_files', required }, before, keep) {
    const { answerImages: images } = (before?.answerData ?? {}) as { answerImages?: ImageRecord[] };
    const onChange = (answerImages: ImageRecord[]) => keep?.({ answerData: { answerImages } });
    const answerData = await chat.selectFiles({ uploadRequired: required, answerImages: images, onChange });
    return { answerData, answerAction };
  },
  say: (_, { answerImages: { length } }: { answerImages: ImageRecord[] }) =>
    length === 1 ? texts.oneAttachedFile : texts.manyAttachedFiles.replace('{count}', String(length)),
};

const date: QuestionType = {
  async ask(chat, question, before, keep) {
    const { date: initial } = (before?.answerData ?? {}) as { date?: string };
    // The date is kept as an ISO string, the same form that `initial` reads back. Without a day,
    // `date` is `undefined`.
    const onChange = (day?: Date) => keep?.({ answerData: { date: day?.toISOString() } });
    const { answerData } = await chat.selectDate(initial, onChange);
    return { answerData, answerAction: question.answer_action };
  },
  say: (_, answer: { date: string }) =>
    formatDate(scheduledDatesHelper.getDayBegunAt(new Date(answer.date)), scheduledDatesHelper.FORMAT7),
};

const signature: QuestionType = {
  async ask(chat, { answer_action: answerAction = 'attached_signature' }, before, keep) {
    const { signatureData } = (before?.answerData ?? {}) as { signatureData?: { signature: string } };
    const onChange = (signature?: string) => keep?.({ answerData: { signatureData: { signature } } });
    const signed = await chat.createSignatureField(signatureData?.signature, onChange);
    return { answerData: { signatureData: { signature: signed } }, answerAction };
  },
  say: () => texts.attachedSignature,
};

/** Functions for each type of question. A question of any other type only shows its text. */
export const questionTypes: Partial<Record<string, QuestionType>> = {
  freetext: { ask: async (chat, _question, before) => ({ a: (await chat.createTextInputPersistent(before?.a)).text }) },
  multichoice: severalOf,
  singlechoice: oneOf(false),
  select_from_range: oneOf(true),
  select_doctor: doctor,
  select_value: value,
  form_file_upload: files,
  form_select_date: date,
  signature,
};

/** Returns a copy of the answer with its text in the current language. If the question's type has no function `say`,
 *  the text stays as it is. */
export function inWords(question: FormQuestion, { a, answerAction, answerData }: GivenAnswer = {}): GivenAnswer {
  // Skips `say` where there is no data, as with a free text, whose `a` is all there is. An empty
  // or missing result of `say` also leaves `a` in place.
  const said = answerData !== undefined && questionTypes[question.type]?.say?.(question, answerData as never);
  return { a: said || a, answerData, answerAction };
}
