/*
 * Defines a protocol that accompanies patients while they stop smoking. Its `count` component gets
 * the script `count.js`, which derives the days from the first server item, the one
 * `installProtocol` adds, and the cravings resisted from the number of client items.
 */
import { text } from '../../demo/texts';
import { defineProtocol } from '../demo-protocol';
import { sign } from '../sign';

/**
 * `tip` in `count.js` builds the text id from the number of client items modulo 3: the first gives
 * `tip1`, the third `tip0` and the fourth `tip1` again. The tips must therefore be numbered from 0
 * without gaps, and a fourth one would need another divisor. The key has only 10 characters, so
 * the catalogue id is made from `smoke-free..`.
 */
export const smokeFree = defineProtocol({
  key: 'smoke-free',
  name: text('Smoke-free', 'Rauchfrei', 'Без цигари'),
  shortDescription: text(
    'Day by day, with a specialist beside you',
    'Tag für Tag, mit einem Spezialisten an Ihrer Seite',
    'Ден след ден, със специалист до Вас',
  ),
  icon: sign('M3 14h14v4H3zM20 14v4M17 10c0-3-4-2-4-5M21 10c0-4-3-5-3-7'),
  color: '#5b5fc7',
  hasProviders: true,
  termsLink: 'terms',
  description: text(
    '<p>The first three weeks are the hardest. You choose who accompanies you, and whenever the craving comes, the app has something to do instead.</p>',
    '<p>Die ersten drei Wochen sind die schwersten. Sie wählen, wer Sie begleitet, und wenn das Verlangen kommt, hat die App etwas anderes für Sie.</p>',
    '<p>Първите три седмици са най-трудни. Вие избирате кой да Ви придружава, а когато Ви се допуши, приложението има друго предложение.</p>',
  ),
  texts: {
    days: text('days without smoking', 'Tage ohne Zigarette', 'дни без цигари'),
    resisted: text('Cravings resisted', 'Widerstanden', 'Устояхте'),
    craving: text('I want to smoke', 'Ich möchte rauchen', 'Пуши ми се'),
    tip0: text('Breathe out slowly, ten times.', 'Atmen Sie zehnmal langsam aus.', 'Издишайте бавно, десет пъти.'),
    tip1: text(
      'Drink a glass of water. In three minutes it is over.',
      'Trinken Sie ein Glas Wasser. In drei Minuten ist es vorbei.',
      'Изпийте чаша вода. След три минути ще мине.',
    ),
    tip2: text(
      'Go for a few steps, best outside.',
      'Gehen Sie ein paar Schritte, am besten draußen.',
      'Направете няколко крачки, най-добре навън.',
    ),
    helpers: text('Who helps you', 'Wer Ihnen hilft', 'Кой Ви помага'),
  },
  components: [
    { componentId: 'count' },
    { componentId: 'craving', meta: { actions: [{ type: 'custom', data: { isResisted: true } }] } },
    { componentId: 'helpers' },
  ],
});
