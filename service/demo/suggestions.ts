import { type Text, text } from './texts';

/** What people look for by typing a few letters. Illnesses and treatments have catalogues of their own. */
export const symptomNames: Text[] = [
  text('Abdominal pain', 'Bauchschmerzen', 'Коремна болка'),
  text('Back pain', 'Rückenschmerzen', 'Болка в гърба'),
  text('Chest pain', 'Brustschmerzen', 'Болка в гърдите'),
  text('Cough', 'Husten', 'Кашлица'),
  text('Dizziness', 'Schwindel', 'Замаяност'),
  text('Fatigue', 'Müdigkeit', 'Умора'),
  text('Fever', 'Fieber', 'Висока температура'),
  text('Headache', 'Kopfschmerzen', 'Главоболие'),
  text('Nausea', 'Übelkeit', 'Гадене'),
  text('Shortness of breath', 'Atemnot', 'Задух'),
  text('Sore throat', 'Halsschmerzen', 'Възпалено гърло'),
  text('Swelling', 'Schwellung', 'Подуване'),
];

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
