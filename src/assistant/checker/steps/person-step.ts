import { texts } from '../../../localization';
import { ownedKeys } from '../../../shell/storage/keys';
import type { BotRun, BotStep } from '../bot-run';

const PAUSE = 300;

/** Asks who the questions are about, and then for the details that the profile doesn't contain. */
export const personStep: BotStep = async (run) => {
  const { chat, myself, question, state } = run;
  const profile = await chat.botBubble(myself.profile());
  await chat.botBubble(texts.whoAnswers, 700);
  question.inquirer = await chat.createSelectButtons([texts.myself, texts.someoneElse]);
  const known = question.isMyself ? profile : null;
  question.name = [known?.firstName, known?.lastName].filter(Boolean).join(' ');

  if (known?.sex === 1 || known?.sex === 2) state.genderId = known.sex;
  else {
    await chat.botBubble(question.isMyself ? texts.whatGender : texts.guestGender, PAUSE);
    state.genderId = (await chat.createSelectButtons([texts.male, texts.female])) === 2 ? 2 : 1;
  }
  question.setGender(state.genderId);

  state.yearOfBirth = known?.birthYear || (await askYear(run));
  state.age = new Date().getFullYear() - state.yearOfBirth;
};

/** Asks for the year of birth. The answer is stored as a suggestion for the next interview, separately for the user and
 *  for other people, and for women and men. */
async function askYear({ chat, question, services }: BotRun): Promise<number> {
  const person = `${question.isMyself ? 'Myself' : 'Else'}${question.female ? 'Female' : 'Male'}`;
  const remembered = services.storageService.own(ownedKeys.birthYear, person);
  await chat.botBubble(question.guestAgeQuestion, PAUSE);
  const year = await chat.readYear(remembered.read());
  remembered.write(year);
  return year;
}
