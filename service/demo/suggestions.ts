import { type Text, text } from './texts';

/** Allergies that are suggested while a patient types. Symptoms, illnesses and treatments have catalogues of their
 *  own. */
export const allergyNames: Text[] = [
  text('Bee venom', 'Bienengift', 'Пчелна отрова'),
  text('Cow milk', 'Kuhmilch', 'Краве мляко'),
  text('House dust', 'Hausstaub', 'Домашен прах'),
  text('Latex', 'Latex', 'Латекс'),
  text('Peanut', 'Erdnuss', 'Фъстък'),
  text('Penicillin', 'Penicillin', 'Пеницилин'),
  text('Pollen', 'Pollen', 'Полен'),
  text('Shellfish', 'Schalentiere', 'Ракообразни'),
];
