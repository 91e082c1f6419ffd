import { type Text, text } from './texts';

/** What people look for by typing a few letters. */
export const conditionNames: Text[] = [
  text('Anaemia', 'Blutarmut', 'Анемия'),
  text('Arthritis', 'Arthritis', 'Артрит'),
  text('Asthma', 'Asthma', 'Астма'),
  text('Bronchitis', 'Bronchitis', 'Бронхит'),
  text('Depression', 'Depression', 'Депресия'),
  text('Flu', 'Grippe', 'Грип'),
  text('Gastritis', 'Gastritis', 'Гастрит'),
  text('Hay fever', 'Heuschnupfen', 'Сенна хрема'),
  text('High blood pressure', 'Bluthochdruck', 'Високо кръвно налягане'),
  text('High cholesterol', 'Hoher Cholesterinspiegel', 'Висок холестерол'),
  text('Migraine', 'Migräne', 'Мигрена'),
  text('Pneumonia', 'Lungenentzündung', 'Пневмония'),
  text('Type 2 diabetes', 'Typ-2-Diabetes', 'Диабет тип 2'),
  text('Urinary tract infection', 'Harnwegsinfektion', 'Инфекция на пикочните пътища'),
];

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

export const treatmentNames: Text[] = [
  text('Amlodipine', 'Amlodipin', 'Амлодипин'),
  text('Amoxicillin', 'Amoxicillin', 'Амоксицилин'),
  text('Atorvastatin', 'Atorvastatin', 'Аторвастатин'),
  text('Ibuprofen', 'Ibuprofen', 'Ибупрофен'),
  text('Lisinopril', 'Lisinopril', 'Лизиноприл'),
  text('Metformin', 'Metformin', 'Метформин'),
  text('Omeprazole', 'Omeprazol', 'Омепразол'),
  text('Paracetamol', 'Paracetamol', 'Парацетамол'),
  text('Physiotherapy', 'Physiotherapie', 'Физиотерапия'),
  text('Salbutamol', 'Salbutamol', 'Салбутамол'),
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
