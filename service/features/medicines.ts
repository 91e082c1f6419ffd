/*
 * Answers three kinds of question from the medicine records: which entries a name stands for, how
 * several medicines interact, and what the leaflet of one medicine says. The name lookup hands out
 * the medicine's id as `setId`, and the leaflet route finds its medicine by that id.
 */
import { inLanguage, text } from '../demo/texts';
import { languageOf, pageLanguage } from '../http/languages';
import { lastPart } from '../http/path-values';
import { Refusal } from '../http/refusal';
import { demand, listOf, record, text as someText } from '../http/shape';
import { interactionsBetween } from '../records/interactions';
import { medicines as known, medicineNamed, withStrength } from '../records/medicines';
import { escaped, sendPage, smallPage } from '../site/document';
import type { Feature } from '.';

const USE = text('What it is for', 'Wofür es ist', 'За какво е');
const ADVICE = text('Good to know', 'Gut zu wissen', 'Добре е да знаете');
const MORE = text(
  'Take it as your doctor or pharmacist has told you, and read the leaflet in the package.',
  'Nehmen Sie es so, wie Ihr Arzt oder Apotheker es gesagt hat, und lesen Sie den Beipackzettel.',
  'Вземайте го така, както Ви е казал лекарят или фармацевтът, и прочетете листовката в опаковката.',
);

const interactionQuestion = record({ names: listOf(someText), language: someText }, ['names', 'language']);

/** Routes about medicines. They need no sign-in, because they are also used by people without an account, who have
 *  opened a link with which a patient shares records. */
export const medicines: Feature = (app) => {
  /** Returns one entry for each strength of the medicine, or a single one if the name includes the strength. */
  app.get('/api/v1/treatments/*', (request) => {
    const name = lastPart(request.raw.url!);
    const language = languageOf(request);
    const medicine = medicineNamed(name);
    if (!medicine) return [];
    const all = medicine.strengths.map((strength) => withStrength(medicine, strength, language));
    // Compared without regard to case or outer blanks, but only with entries in the language of
    // the request. For strengths of 10 mg and 20 mg, a name that includes "20 MG" can keep the
    // second entry alone.
    const meant = all.filter((entry) => entry.toLowerCase() === name.trim().toLowerCase());
    // Falls back in steps: the strength that was named, else all strengths, else the plain name. A
    // known medicine without strengths therefore still gives one entry.
    const names = meant.length > 0 ? meant : all.length > 0 ? all : [inLanguage(medicine.name, language)];
    return names.map((entry) => ({ name: entry, info: [{ setId: medicine.id }] }));
  });

  app.post<{ Body: { names: string[]; language: string } }>('/api/v1/medicineInteractions', ({ body }) => {
    // The type of `Body` exists only at compile time, so the shape is checked here before `names`
    // and `language` are used.
    demand(interactionQuestion, body, 'medicineInteractions');
    return interactionsBetween(body.names, pageLanguage(body.language) ?? 'en');
  });

  app.get<{ Params: { id: string } }>('/medicines/:id/index.html', (request, reply) => {
    const medicine = known.find(({ id }) => id === request.params.id);
    if (!medicine) throw new Refusal(404, 'There is no leaflet of this medicine.');
    const language = languageOf(request);
    // Texts for `body` go through here, so that a character such as "<" in a record is shown and
    // not read as markup.
    const say = (entry: typeof USE) => escaped(inLanguage(entry, language));
    const body = `<h2>${say(USE)}</h2>
<p>${say(medicine.use)}</p>
<h2>${say(ADVICE)}</h2>
<p>${say(medicine.advice)}</p>
<p>${say(MORE)}</p>`;
    return sendPage(reply, smallPage({ language, title: inLanguage(medicine.name, language), body }));
  });
};
