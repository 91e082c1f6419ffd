/** Documents that a user must accept, with title and paragraphs in each language. */
export const termsDocuments = [
  {
    name: 'terms',
    priority: 1,
    texts: {
      en: {
        title: 'Terms of use',
        paragraphs: [
          'Vemora connects you with doctors by message, picture and video. It does not replace an examination, and it is not for emergencies: in an emergency call your local emergency number.',
          'Doctors answer within the time that they state. A doctor may decline a question that needs an examination in person.',
          'What you write is part of your medical record. Please give correct information about yourself and the people you care for.',
        ],
      },
      de: {
        title: 'Nutzungsbedingungen',
        paragraphs: [
          'Vemora verbindet Sie per Nachricht, Bild und Video mit Ärztinnen und Ärzten. Es ersetzt keine Untersuchung und ist nicht für Notfälle gedacht: Rufen Sie im Notfall den örtlichen Notruf an.',
          'Ärztinnen und Ärzte antworten innerhalb der angegebenen Zeit. Eine Frage, die eine persönliche Untersuchung braucht, können sie ablehnen.',
          'Was Sie schreiben, gehört zu Ihrer Patientenakte. Bitte machen Sie richtige Angaben über sich und die Menschen, für die Sie sorgen.',
        ],
      },
      bg: {
        title: 'Общи условия',
        paragraphs: [
          'Vemora Ви свързва с лекари чрез съобщения, снимки и видео. Услугата не замества преглед и не е за спешни случаи: при спешен случай се обадете на телефон 112.',
          'Лекарите отговарят в посочения от тях срок. Лекарят може да откаже въпрос, който изисква преглед на място.',
          'Написаното от Вас е част от медицинското Ви досие. Моля, давайте верни данни за себе си и за хората, за които се грижите.',
        ],
      },
    },
  },
  {
    name: 'privacy',
    priority: 2,
    texts: {
      en: {
        title: 'Privacy policy',
        paragraphs: [
          'Your messages and records are encrypted with a key that only you hold. Doctors see what you share with them, for as long as you share it.',
          'You can download or delete all your data at any time in the settings of your account.',
        ],
      },
      de: {
        title: 'Datenschutzerklärung',
        paragraphs: [
          'Ihre Nachrichten und Daten sind mit einem Schlüssel verschlüsselt, den nur Sie besitzen. Ärztinnen und Ärzte sehen, was Sie mit ihnen teilen, und nur solange Sie es teilen.',
          'In den Einstellungen Ihres Kontos können Sie jederzeit alle Daten herunterladen oder löschen.',
        ],
      },
      bg: {
        title: 'Политика за поверителност',
        paragraphs: [
          'Съобщенията и данните Ви са шифровани с ключ, който притежавате само Вие. Лекарите виждат това, което споделяте с тях, и само докато го споделяте.',
          'От настройките на акаунта си можете по всяко време да изтеглите или изтриете всичките си данни.',
        ],
      },
    },
  },
];
