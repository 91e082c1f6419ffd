/*
 * Defines the two demo forms as plain data: one for the time before the sign-in and one that
 * follows the profile. A form is a list of blocks, in which `type` selects the kind of block and
 * `id` names it. A block with a `condition` refers to the id of an earlier question and to the ids
 * of its choices, so these ids hold the form together. All visible words go through `text` in
 * three languages, while ids are the same in each language.
 */
import { text } from './texts';

/**
 * Takes the id first and then the same arguments as `text`, in the same order: English, German,
 * Bulgarian. Its parameter types are derived from `text`, so a change there reaches every call
 * here. Conditions compare the id and not the words: a label can be reworded freely, but a renamed
 * id must also be renamed in the conditions that mention it. The picture question spreads the
 * result and adds a `url` to it.
 */
const choice = (id: string, ...words: Parameters<typeof text>) => ({ id, text: text(...words) });

/**
 * Attributes that all faces share. `fill='none'` is inherited by the mouth, which would otherwise
 * be filled like a shape; the circle overrides it with its own colour. No stroke colour is set
 * here, so the circle has no outline, and only the group with eyes and mouth sets one. The circle
 * has radius 32 around 36, which leaves a margin of 4 in the box of 72. A mouth that starts at y
 * 42 and has control points 8 lower sinks to 48 in the middle, which makes a smile; with control
 * points 8 higher, it becomes a frown.
 */
const FACE =
  "xmlns='http://www.w3.org/2000/svg' viewBox='0 0 72 72' fill='none' stroke-width='4' stroke-linecap='round'";

/** Returns a picture of a face. `mouth` is the SVG path of its mouth. */
const face = (color: string, mouth: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg ${FACE}><circle cx='36' cy='36' r='32' fill='${color}'/><g stroke='#1c1c1e'><path d='M25 28v2M47 28v2'/><path d='${mouth}'/></g></svg>`,
  )}`;

/**
 * The id `yes` is what the redirect block in the first form waits for with `eq: 'yes'`. If it were
 * renamed here alone, that condition would no longer match, and the advice to call 112 would lose
 * its trigger. The redirect stands directly after the emergency question, before any other
 * question, so its place in the list matters as well.
 */
const yesOrNo = [choice('yes', 'Yes', 'Ja', 'Да'), choice('no', 'No', 'Nein', 'Не')];

/** Questions of a clinic before a first visit. */
const firstVisit = {
  id: 'first-visit',
  type: 'beforeLogin',
  isRequired: true,
  options: { dateFormat: 'DDMMYYYY', dateSeparator: '.' },
  blocks: [
    {
      type: 'form_bot_message',
      q: text('Welcome to Linden Clinic', 'Willkommen in der Lindenklinik', 'Добре дошли в клиника „Липа“'),
      description: text(
        'A few questions help your doctor to prepare for your first visit. They take about three minutes.',
        'Mit ein paar Fragen bereitet sich Ihre Ärztin oder Ihr Arzt auf den ersten Termin vor. Das dauert etwa drei Minuten.',
        'Няколко въпроса ще помогнат на лекаря да се подготви за първия Ви преглед. Отнемат около три минути.',
      ),
    },
    {
      type: 'singlechoice',
      id: 'emergency',
      required: true,
      q: text(
        'Do you have chest pain or trouble breathing right now?',
        'Haben Sie gerade Schmerzen in der Brust oder Atemnot?',
        'Имате ли в момента болка в гърдите или затруднено дишане?',
      ),
      choices: yesOrNo,
    },
    {
      type: 'redirect',
      id: 'help',
      condition: { id: 'emergency', eq: 'yes' },
      q: text('Please call 112 now', 'Bitte rufen Sie jetzt 112 an', 'Моля, обадете се сега на 112'),
      extraParagraph: text(
        'This can be an emergency. Don’t wait for an appointment.',
        'Das kann ein Notfall sein. Warten Sie nicht auf einen Termin.',
        'Това може да е спешен случай. Не чакайте за преглед.',
      ),
      redirectUrl: '/site/#emergency',
      redirectButtonLabel: text('What to do in an emergency', 'Was im Notfall zu tun ist', 'Какво да правите'),
    },
    {
      type: 'picturechoice',
      id: 'feeling',
      q: text('How do you feel today?', 'Wie geht es Ihnen heute?', 'Как се чувствате днес?'),
      choices: [
        { ...choice('good', 'Well', 'Gut', 'Добре'), url: face('#c8ecd0', 'M22 42c4 8 24 8 28 0') },
        { ...choice('fair', 'So-so', 'Mittel', 'Горе-долу'), url: face('#fbe7b2', 'M24 46h24') },
        { ...choice('bad', 'Unwell', 'Schlecht', 'Зле'), url: face('#f8cfc9', 'M22 50c4-8 24-8 28 0') },
      ],
    },
    {
      type: 'freetext',
      id: 'reason',
      required: true,
      q: text('What brings you to us?', 'Was führt Sie zu uns?', 'Какво Ви води при нас?'),
      placeholder: text('For example a cough', 'Zum Beispiel ein Husten', 'Например кашлица'),
      setMaxCharacters: true,
      maxCharacters: 100,
    },
    {
      type: 'form_select_date',
      id: 'since',
      q: text('When did it begin?', 'Wann hat es angefangen?', 'Кога започна?'),
      description: text('An estimate is fine.', 'Eine Schätzung genügt.', 'Достатъчно е и приблизително.'),
    },
    {
      type: 'freetext',
      id: 'story',
      isLong: true,
      q: text(
        'Is there anything else that your doctor should know?',
        'Gibt es noch etwas, das wir wissen sollten?',
        'Има ли още нещо, което лекарят трябва да знае?',
      ),
    },
    {
      type: 'multichoice',
      id: 'illnesses',
      q: text('Which of these do you have?', 'Was davon haben Sie?', 'Кои от тези заболявания имате?'),
      choices: [
        choice('allergy', 'An allergy', 'Eine Allergie', 'Алергия'),
        choice('asthma', 'Asthma', 'Asthma', 'Астма'),
        choice('diabetes', 'Diabetes', 'Diabetes', 'Диабет'),
        choice('pressure', 'High blood pressure', 'Bluthochdruck', 'Високо кръвно налягане'),
      ],
    },
    {
      type: 'freetext',
      id: 'allergy',
      required: true,
      condition: { id: 'illnesses', any: ['allergy'] },
      q: text('What are you allergic to?', 'Worauf reagieren Sie allergisch?', 'Към какво имате алергия?'),
    },
    {
      type: 'group',
      id: 'body',
      q: text('Height and weight', 'Größe und Gewicht', 'Ръст и тегло'),
      description: text(
        'Your doctor needs them to choose the right dose of a medicine.',
        'Sie bestimmen die richtige Dosis eines Medikaments.',
        'Нужни са за правилната доза на лекарствата.',
      ),
      innerBlocks: [
        {
          type: 'number',
          id: 'height',
          q: text('Height in cm', 'Größe in cm', 'Ръст в см'),
          setMin: true,
          min: 40,
          setMax: true,
          max: 250,
        },
        {
          type: 'number',
          id: 'weight',
          q: text('Weight in kg', 'Gewicht in kg', 'Тегло в кг'),
          setMin: true,
          min: 1,
          setMax: true,
          max: 400,
        },
      ],
    },
    {
      type: 'dropdown',
      id: 'insurance',
      required: true,
      q: text('How are you insured?', 'Wie sind Sie versichert?', 'Как сте осигурени?'),
      choices: [
        choice('public', 'Public health insurance', 'Gesetzlich', 'Здравна каса'),
        choice('private', 'Private health insurance', 'Privat', 'Частна здравна застраховка'),
        choice('none', 'I pay myself', 'Ich zahle selbst', 'Плащам сам'),
      ],
    },
    {
      type: 'statement',
      id: 'promise',
      q: text(
        'Only your doctor and you read what you write here.',
        'Was Sie hier schreiben, lesen nur Sie und Ihre Ärztin oder Ihr Arzt.',
        'Написаното тук четете само Вие и Вашият лекар.',
      ),
      description: text(
        'Dr. Anna Weber, Linden Clinic',
        'Dr. Anna Weber, Lindenklinik',
        'Д-р Анна Вебер, клиника „Липа“',
      ),
    },
  ],
};

/** Form that follows after the profile is filled in. Patients can skip it. */
const wishes = {
  id: 'wishes',
  type: 'afterEssentials',
  options: { messages: { next: text('Save and continue', 'Speichern und weiter', 'Запази и продължи') } },
  blocks: [
    {
      type: 'form_bot_message',
      q: text('How can we help you best?', 'Wie können wir Ihnen am besten helfen?', 'Как да Ви помогнем най-добре?'),
    },
    {
      type: 'singlechoice',
      id: 'contact',
      required: true,
      q: text(
        'How do you like to talk to your doctor?',
        'Wie sprechen Sie am liebsten?',
        'Как предпочитате да говорите с лекаря?',
      ),
      choices: [
        choice('writing', 'In writing', 'Schriftlich', 'Писмено'),
        choice('video', 'By video', 'Per Video', 'С видеоразговор'),
      ],
    },
    {
      type: 'freetext',
      id: 'needs',
      isLong: true,
      q: text(
        'Do you need help with hearing, seeing or reading?',
        'Brauchen Sie Hilfe beim Hören, Sehen oder Lesen?',
        'Имате ли нужда от помощ при слушане, гледане или четене?',
      ),
    },
  ],
};

/**
 * The id of the first form also appears in the demo link `/app-request/form-id/first-visit`, so
 * both must change together. Within a condition, `id` names a question and `eq` or `any` names
 * choices: in `{ id: 'illnesses', any: ['allergy'] }`, `allergy` is the choice, although the block
 * that carries the condition has the same id. Limits come in pairs, such as `setMin: true` with
 * `min: 40` for the height, so a new limit needs both entries. Importers share these objects, and
 * a change made to one of them at run time would be seen by all.
 */
export const loginForms = [firstVisit, wishes];
