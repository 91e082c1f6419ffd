/*
 * Holds the texts for a contact rash in three languages, together with an ointment that can be
 * prescribed for it. The data is picked in `index.ts` when an active condition has one of its
 * names and the doctor's specialty is among its `fields`. It then serves both the wording and the
 * prescription.
 */
import { text } from '../../demo/texts';
import type { Finding } from './finding';

/**
 * `medicines` is a fallback: `medicinesFor` uses it if nothing is renewed and this is the first
 * illness found. With an active thyroid illness as well, a general doctor gets the thyroid first,
 * and the ointment isn't prescribed. The dosage and the plan have to agree, since both speak of
 * the same ointment: one week in the evening, then a second week without it. A change to one of
 * them must be made in the other, and in all three languages.
 */
export const rash: Finding = {
  fields: ['dermatology', 'general'],
  name: text('Contact rash', 'Kontaktausschlag', 'Контактен обрив'),
  description: text(
    'On the picture it looks as if your skin reacts to something that has touched it, such as a new cream. That isn’t catching, and it mostly goes once the skin is left alone.',
    'Auf dem Bild sieht es so aus, als ob Ihre Haut auf etwas reagiert, das sie berührt hat, etwa eine neue Creme. Ansteckend ist das nicht, und es vergeht meist, sobald die Haut Ruhe hat.',
    'На снимката изглежда, че кожата реагира на нещо, което я е докоснало, например нов крем. Това не е заразно и обикновено минава, щом кожата бъде оставена на мира.',
  ),
  advice: text(
    'Leave out new creams and soaps, and don’t scratch.',
    'Lassen Sie neue Cremes und Seifen weg, und kratzen Sie nicht.',
    'Спрете новите кремове и сапуни и не се чешете.',
  ),
  followup: text('two weeks', 'zwei Wochen', 'две седмици'),
  plan: {
    name: text('Two weeks for your skin', 'Zwei Wochen für Ihre Haut', 'Две седмици за кожата Ви'),
    description: text(
      'Week 1: the ointment in the evening, only water on the skin otherwise.\nWeek 2: no ointment, and one of your old creams again every second day.\nSend me a picture at the end of each week.',
      'Woche 1: abends die Salbe, sonst nur Wasser auf die Haut.\nWoche 2: keine Salbe, und jeden zweiten Tag wieder eine Ihrer alten Cremes.\nSchicken Sie mir am Ende jeder Woche ein Bild.',
      'Седмица 1: вечер мехлемът, иначе само вода върху кожата.\nСедмица 2: без мехлем и през ден отново някой от старите Ви кремове.\nВ края на всяка седмица ми изпращайте снимка.',
    ),
  },
  referral: {
    to: 'dermatology',
    message: text(
      'I would like a colleague to look at your skin, too.',
      'Ich möchte, dass sich noch jemand Ihre Haut ansieht.',
      'Нека и друг колега погледне кожата Ви.',
    ),
    note: text(
      'Two see more than one, and the sun or a medicine can be behind it as well.',
      'Zwei sehen mehr als einer, und auch die Sonne oder ein Medikament kann dahinterstecken.',
      'Двама виждат повече от един, а причината може да е и слънцето или лекарство.',
    ),
  },
  medicines: [
    {
      name: 'Dermasoft 1 %',
      ingredients: text('hydrocortisone', 'Hydrocortison', 'хидрокортизон'),
      dosage: text(
        'thinly on the rash in the evening, for one week',
        'eine Woche lang abends dünn auf den Ausschlag',
        'вечер тънък слой върху обрива, една седмица',
      ),
    },
  ],
};
