/*
 * Defines a protocol with three daily back exercises and a display of today's progress. Each
 * exercise is a component whose action carries the exercise's name, and whose binding searches the
 * client items for that name with today's date. The progress component has a script of its own,
 * `progress.js`, which counts today's items instead of using these bindings.
 */
import { text } from '../../demo/texts';
import { defineProtocol } from '../demo-protocol';
import { sign } from '../sign';

/** Returns an expression that is true if the exercise was done today. `$dh.isToday` also works with a wrong clock on
 *  the device. */
const isDone = (exercise: string) =>
  `(clientItems || []).some((item) => item.exercise === '${exercise}' && $dh.isToday(item.dateCreated))`;

/**
 * The name is used three times: as component id, in the action's data and in the `done` selector.
 * The last two must stay equal, or a finished exercise would not be found. `isDone` puts the name
 * between single quotes in an expression, so it must not contain a quote itself.
 */
const exercise = (name: string) => ({
  componentId: name,
  meta: {
    actions: [{ type: 'custom' as const, data: { exercise: name } }],
    bindings: [{ type: 'done', selector: isDone(name) }],
  },
});

/**
 * Adding or removing an exercise also means changing `EXERCISES` in `progress.js`, which is the
 * total in a label such as "Today 2/3". There, `draw` is the method that the `loadReact` action
 * names, and `back-progress` is the id that the script reports as ready, so both must be renamed
 * together with it.
 */
export const healthyBack = defineProtocol({
  key: 'healthy-back',
  name: text('Healthy back', 'Gesunder Rücken', 'Здрав гръб'),
  shortDescription: text('Three exercises a day', 'Drei Übungen am Tag', 'Три упражнения на ден'),
  icon: sign('M12 3v18M8 6h8M7 10h10M7 14h10M8 18h8'),
  color: '#1f8f7a',
  description: text(
    '<p>Ten minutes a day are enough for the muscles that hold your back. Stop when something hurts.</p>',
    '<p>Zehn Minuten am Tag genügen für die Muskeln, die den Rücken halten. Hören Sie auf, wenn etwas weh tut.</p>',
    '<p>Десет минути на ден стигат за мускулите, които държат гърба. Спрете, ако нещо Ви заболи.</p>',
  ),
  texts: {
    today: text('Today', 'Heute', 'Днес'),
    done: text('Done for today', 'Für heute erledigt', 'Готово за днес'),
    doneToday: text('I have done it', 'Habe ich gemacht', 'Направих го'),
    bridge: text('Bridge', 'Brücke', 'Мост'),
    bridgeHow: text(
      'Lie on your back, feet on the floor. Lift your hips and hold for ten seconds. Ten times.',
      'Auf dem Rücken liegen, Füße am Boden. Becken heben und zehn Sekunden halten. Zehnmal.',
      'Легнете по гръб, стъпала на пода. Повдигнете таза и задръжте десет секунди. Десет пъти.',
    ),
    cat: text('Cat and cow', 'Katze und Kuh', 'Котка и крава'),
    catHow: text(
      'On hands and knees, round your back and let it sink again, slowly. Ten times.',
      'Auf Händen und Knien den Rücken runden und wieder sinken lassen, langsam. Zehnmal.',
      'На ръце и колене извийте гърба нагоре и го отпуснете, бавно. Десет пъти.',
    ),
    plank: text('Plank', 'Unterarmstütz', 'Планк'),
    plankHow: text(
      'Rest on your forearms and toes, the body straight. Hold for twenty seconds. Three times.',
      'Auf Unterarme und Zehen stützen, der Körper gerade. Zwanzig Sekunden halten. Dreimal.',
      'Опрете се на предмишници и пръсти, тялото изправено. Задръжте двадесет секунди. Три пъти.',
    ),
  },
  preloads: ['back.svg'],
  components: [
    exercise('bridge'),
    exercise('cat'),
    exercise('plank'),
    {
      componentId: 'progress',
      meta: { actions: [{ type: 'loadReact', expression: 'draw', elementId: 'back-progress' }] },
    },
  ],
});
