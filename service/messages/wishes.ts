import { type Text, text } from '../demo/texts';
import { clausesOf, holds } from './words';

const asking = text(
  'please|do you have|can i (have|get)|could i|may i have|can we|shall we|then(?!\\p{L})|can you|could you|would you|i need|i want|i would like|id like|send me|give me|lets|would be|what is my|whats my',
  'bitte|haben sie eine?n?(?!\\p{L})|kann ich|könnte ich|können (sie|wir)|dann(?!\\p{L})|könnten sie|würden sie|darf ich|brauche|bräuchte|benötige|möchte|hätte|ich will|will ich|schicken sie|wäre|wie lautet|was ist meine',
  'моля|имате ли|може ли|мога ли|бихте ли|искам|искал|трябва ми|нужн|нужен|пратете|изпратете|дайте|подновете|каква е моята',
);

/** Words that are about something that there is already, or that nobody wants. */
const otherwise = text(
  '(no|not|never|dont|without|before|after|since|already|were|had|did|got|whether|if|why|how|when|that|cancel|move|change|(send|show) you|look at|see my)(?!\\p{L})',
  '(nicht|nie|ohne|vor|nach|seit|schon|bereits|war|hatte|ob|warum|wann|dass)(?!\\p{L})|kein|absag|verschieb|änder|ihnen .*(schick|send|zeig)|ansehen|anschauen',
  '(не|без|преди|след|вече|беше|получихте|видяхте|прегледахте|дали|защо|как|кога|че)(?!\\p{L})|няма|отмен|откаж|премест|да ви (из)?(прат|покаж)|погледн|видите',
);

/** In so few words the thing itself is the wish. */
const FEW = 3;

/** Whether a patient asks for something with these words, instead of only using them. */
export function asksFor(message: string, words: Text): boolean {
  const isWish = (message.match(/\S*\p{L}\S*/gu) ?? []).length <= FEW || holds(message, asking);
  return isWish && clausesOf(message).some((clause) => holds(clause, words) && !holds(clause, otherwise));
}
