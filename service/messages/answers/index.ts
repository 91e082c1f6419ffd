import { inLanguage, type Text } from '../../demo/texts';
import { wishedCard } from '../cards';
import type { Card } from '../cards/card';
import type { Conversation, StoredMessage } from '../conversation';
import { clausesOf, languageOf } from '../words';
import { cautions, isHarmless, toUnclear } from './caution';
import { emergencies } from './emergencies';
import { feelings } from './feelings';
import { sent } from './sent';
import { courtesies, isAnswer, isQuestion, toNews, toQuestions } from './small-talk';
import { subjects } from './subjects';
import { fromSupport, ofSupport } from './support';
import type { Topic } from './topic';

/** So many of their last messages doctors don't repeat. */
const REMEMBERED = 12;

const textOf = ({ message = '' }: StoredMessage) => message;

/** What a doctor answers to all that was written since their last message: the first that fits, and not what was said a
 *  moment ago. Whoever gets what they asked for, and has written more that may be serious, is told of 112 before that. */
export function answersTo({ doctor, messages, patient }: Conversation): Card[] {
  const isTheirs = ({ isOutgoing }: StoredMessage) => !isOutgoing;
  const unanswered = messages.slice(messages.findLastIndex(isTheirs) + 1);
  const words = unanswered.map(textOf).join('\n');
  const said = messages.filter(isTheirs).slice(-REMEMBERED).map(textOf);
  const placeOf = (line: Text) =>
    said.findLastIndex((one) => Object.values(line).some((words) => one === words || one.startsWith(`${words} `)));
  const isPresent = ({ lines }: Topic) => lines.some((line) => said.length > 0 && placeOf(line) === said.length - 1);
  const fits = (topic: Topic) => unanswered.some(topic.fits);

  /** The next line of a subject, until all were said. */
  const next = (topic?: Topic) => topic?.lines.find((line) => placeOf(line) < 0);
  /** Once all were said, the one that was said longest ago. */
  const always = (lines: Text[] = []) => lines.toSorted((one, other) => placeOf(one) - placeOf(other))[0];
  const isForSupport = (clause: string) =>
    doctor.isVemoraSupport && ofSupport.some((topic) => topic.fits({ message: clause } as StoredMessage));
  const isSafe = isHarmless(words) || clausesOf(words).every((clause) => isHarmless(clause) || isForSupport(clause));
  const say = (line?: Text): Card | undefined => {
    if (!line) return;
    const language = languageOf(words, patient.language);
    const needsCaution = !isSafe && !line.en.includes('112');
    const lines = needsCaution ? [line, cautions[messages.length % cautions.length]!] : [line];
    return { write: () => ({ message: lines.map((one) => inLanguage(one, language)).join(' ') }) };
  };

  const wished = unanswered
    .filter(({ audio, images }) => !audio && !images)
    .map((message) => wishedCard(textOf(message)))
    .findLast(Boolean);
  const hasMore = clausesOf(words).some((clause) => !wishedCard(clause) && !isHarmless(clause));
  const wasAsked = said.at(-1)?.includes('?') && isAnswer(words);
  const urgent = say(always(emergencies.find(fits)?.lines)) ?? say(next(emergencies.find(isPresent)));
  if (urgent) return [urgent];
  if (doctor.isVemoraSupport) return [say(always(ofSupport.find(fits)?.lines ?? fromSupport))!];
  if (wished) return hasMore ? [say(always(cautions))!, wished] : [wished];
  return [
    say(always([...sent, ...feelings].find(fits)?.lines)) ??
      (wasAsked ? say(next([...sent, ...feelings, ...subjects].find(isPresent))) : undefined) ??
      say(next(subjects.find(fits))) ??
      say(always(courtesies.find(fits)?.lines)) ??
      say(always(isSafe ? (isQuestion(words) ? toQuestions : toNews) : toUnclear))!,
  ];
}
