import { inLanguage, type Text } from '../../demo/texts';
import { wishedCard } from '../cards';
import type { Card } from '../cards/card';
import type { Conversation, StoredMessage } from '../conversation';
import { languageOf } from '../words';
import { emergencies } from './emergencies';
import { feelings } from './feelings';
import { sent } from './sent';
import { courtesies, isAnswer, isQuestion, toNews, toQuestions } from './small-talk';
import { subjects } from './subjects';
import type { Topic } from './topic';

/** So many of their last messages doctors don't repeat. */
const REMEMBERED = 12;

const textOf = ({ message = '' }: StoredMessage) => message;

/** What a doctor answers to all that was written since their last message: the first that fits, and not what was said a
 *  moment ago. */
export function answerTo({ messages, patient }: Conversation): Card {
  const isTheirs = ({ isOutgoing }: StoredMessage) => !isOutgoing;
  const unanswered = messages.slice(messages.findLastIndex(isTheirs) + 1);
  const words = unanswered.map(textOf).join('\n');
  const said = messages.filter(isTheirs).slice(-REMEMBERED).map(textOf);
  const placeOf = (line: Text) => said.findLastIndex((one) => Object.values(line).includes(one));
  const isPresent = ({ lines }: Topic) => lines.some((line) => said.length > 0 && placeOf(line) === said.length - 1);
  const fits = (topic: Topic) => unanswered.some(topic.fits);

  /** The next line of a subject, until all were said. */
  const next = (topic?: Topic) => topic?.lines.find((line) => placeOf(line) < 0);
  /** Once all were said, the one that was said longest ago. */
  const always = (lines: Text[] = []) => lines.toSorted((one, other) => placeOf(one) - placeOf(other))[0];
  const say = (line?: Text): Card | undefined =>
    line && { write: () => ({ message: inLanguage(line, languageOf(words, patient.language)) }) };

  const wished = unanswered
    .filter(({ audio, images }) => !audio && !images)
    .map((message) => wishedCard(textOf(message)))
    .findLast(Boolean);
  const wasAsked = said.at(-1)?.endsWith('?') && isAnswer(words);
  return (
    say(always(emergencies.find(fits)?.lines)) ??
    say(next(emergencies.find(isPresent))) ??
    wished ??
    say(always([...sent, ...feelings].find(fits)?.lines)) ??
    (wasAsked ? say(next([...sent, ...feelings, ...subjects].find(isPresent))) : undefined) ??
    say(next(subjects.find(fits))) ??
    say(always(courtesies.find(fits)?.lines)) ??
    say(always(isQuestion(words) ? toQuestions : toNews))!
  );
}
