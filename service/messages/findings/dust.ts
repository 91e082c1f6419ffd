/*
 * Supplies the texts and data for a patient with an allergic cold, each text in English, German
 * and Bulgarian. Unlike a finding with `renewed`, it lists complete medicines, which suit a
 * patient who takes nothing for the illness yet. In a prescription, `newPrescription` translates
 * their ingredients and dosage but copies the name unchanged.
 */
import { text } from '../../demo/texts';
import type { Finding } from './finding';

/**
 * The texts depend on each other and have to change together. The plan has the spray in weeks 1 to
 * 3 and nothing in week 4, and the dosage of the spray names no end, so only the plan tells when
 * to stop. The tablets run for two weeks, but the referral note wants a week without them before
 * the test. `referral.to` is also one of the `fields`, so the sending doctor may have that
 * specialty; since `colleagueOf` leaves the sender out, the directory then needs a second
 * available doctor for it.
 */
export const dust: Finding = {
  fields: ['paediatrics', 'otolaryngology', 'pulmonology'],
  name: text('Allergic cold', 'Allergischer Schnupfen', 'Алергична хрема'),
  description: text(
    'Sneezing in the morning points to house dust. Without fever and breathlessness the cough probably comes from the nose, too. An allergy test would tell for sure.',
    'Niesen am Morgen spricht für Hausstaub. Ohne Fieber und Atemnot kommt wahrscheinlich auch der Husten von der Nase. Sicher wäre es mit einem Allergietest.',
    'Кихането сутрин говори за домашен прах. Без температура и задух вероятно и кашлицата идва от носа. Сигурно би станало с тест за алергия.',
  ),
  advice: text(
    'Wash the bedding hot every week, and air the bedroom before sleep.',
    'Waschen Sie das Bettzeug jede Woche heiß, und lüften Sie vor dem Schlafen.',
    'Перете спалното бельо всяка седмица на висока температура и проветрявайте преди сън.',
  ),
  followup: text('two weeks', 'zwei Wochen', 'две седмици'),
  plan: {
    name: text('Four weeks for the nose', 'Vier Wochen für die Nase', 'Четири седмици за носа'),
    description: text(
      'Week 1: the spray each evening, and hot washing for everything on the bed.\nWeeks 2 and 3: the spray each evening, also when the nose is free: it works slowly.\nWeek 4: nothing at all. Write to me how the nights were.',
      'Woche 1: jeden Abend das Spray, und alles auf dem Bett heiß waschen.\nWoche 2 und 3: jeden Abend das Spray, auch wenn die Nase frei ist: Es wirkt langsam.\nWoche 4: gar nichts. Schreiben Sie mir, wie die Nächte waren.',
      'Седмица 1: всяка вечер спреят и пране на висока температура за всичко от леглото.\nСедмици 2 и 3: спреят всяка вечер, дори носът да е чист: действа бавно.\nСедмица 4: нищо. Пишете ми как са минали нощите.',
    ),
  },
  referral: {
    to: 'otolaryngology',
    message: text(
      'I would like a colleague to do an allergy test.',
      'Ich möchte einen Allergietest machen lassen.',
      'Нека колега направи тест за алергия.',
    ),
    note: text(
      'Take no tablets against the allergy for a week before it, or it shows nothing.',
      'Nehmen Sie eine Woche vorher keine Tabletten gegen die Allergie, sonst zeigt er nichts.',
      'Седмица преди това не вземайте таблетки против алергия, иначе нищо няма да покаже.',
    ),
  },
  medicines: [
    {
      name: 'Nasomer 50 µg',
      ingredients: text('mometasone', 'Mometason', 'мометазон'),
      dosage: text(
        'two puffs into each nostril in the evening',
        'abends zwei Sprühstöße je Nasenloch',
        'вечер по две впръсквания във всяка ноздра',
      ),
    },
    {
      name: 'Cetrilin 10 mg',
      ingredients: text('cetirizine, lactose', 'Cetirizin, Lactose', 'цетиризин, лактоза'),
      dosage: text(
        'one tablet before sleep, for two weeks',
        'zwei Wochen lang eine Tablette vor dem Schlafen',
        'по една таблетка преди сън, две седмици',
      ),
    },
  ],
};
