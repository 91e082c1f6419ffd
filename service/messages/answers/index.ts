import { inLanguage, type Text } from '../../demo/texts';
import { wishedCard } from '../cards';
import type { Card } from '../cards/card';
import type { Conversation, StoredMessage } from '../conversation';
import { languageOf } from '../words';
import { emergencies } from './emergencies';
import { kinds } from './kinds';
import { courtesies, isAnswer, isQuestion, toNews, toQuestions } from './small-talk';
import { subjects } from './subjects';
import type { Topic } from './topic';

/** So many of their last messages doctors don't repeat. */
const REMEMBERED = 12;

/** What a doctor answers: the first that fits, and not what was said a moment ago. */
export function answerTo(conversation: Conversation, message: StoredMessage): Card {
  const { message: words = '', images, audio } = message;
  const said = conversation.messages
    .filter(({ isOutgoing }) => !isOutgoing)
    .slice(-REMEMBERED)
    .map((one) => one.message ?? '');
  const placeOf = (line: Text) => said.findLastIndex((one) => Object.values(line).includes(one));
  const isPresent = ({ lines }: Topic) => lines.some((line) => said.length > 0 && placeOf(line) === said.length - 1);
  const fits = (topic: Topic) => topic.fits(message);

  /** The next line of a subject, until all were said. */
  const next = (topic?: Topic) => topic?.lines.find((line) => placeOf(line) < 0);
  /** Once all were said, the one that was said longest ago. */
  const always = (lines: Text[] = []) => lines.toSorted((one, other) => placeOf(one) - placeOf(other))[0];
  const say = (line?: Text): Card | undefined =>
    line && { write: () => ({ message: inLanguage(line, languageOf(words, conversation.patient.language)) }) };

  const wasAsked = said.at(-1)?.endsWith('?') && isAnswer(words);
  return (
    say(always(emergencies.find(fits)?.lines)) ??
    say(next(emergencies.find(isPresent))) ??
    (images || audio ? undefined : wishedCard(words)) ??
    say(always(kinds.find(fits)?.lines)) ??
    (wasAsked ? say(next([...kinds, ...subjects].find(isPresent))) : undefined) ??
    say(next(subjects.find(fits))) ??
    say(always(courtesies.find(fits)?.lines)) ??
    say(always(isQuestion(words) ? toQuestions : toNews))!
  );
}
