/*
 * Supplies the Bulgarian wording for notifications, emails, pass labels and text messages as one
 * flat object of strings. English is the reference: its table is imported purely as a type, so the
 * import disappears on compilation and loads no English text at run time. The check at the end of
 * the object compares the keys with that type, and Partial lets a translation leave some of them
 * out. Many entries are templates rather than finished sentences, so names, times, counts and link
 * targets must be put in before anyone reads them.
 */
import type en from './en.ts';

/**
 * The satisfies check rejects a key that English lacks, so a misspelt key stops the build, while
 * an omitted key passes and is just absent from this object. Values are checked only as strings: a
 * translation that loses or renames a placeholder still compiles. Translate around the braces and
 * keep the names inside them exactly, noting that receipts use {userEmail} but registration mails
 * use {user_email}. With {count} replaced by 3, unreadMessagesManyEmailText becomes "Имате 3
 * непрочетени съобщения във Vemora."; the singular has its own key because the noun and adjective
 * change form, not just the number.
 */
export default {
  newMessageNativeAlert: 'Имате ново съобщение',
  unreadMessageNativeAlert: 'Имате непрочетено съобщение',
  conclusionNativeAlert: 'Вашият специалист Ви изпрати заключение',
  doctorStatusChangeNativeAlert_2: 'Вашият специалист прие заявката Ви',
  doctorStatusChangeNativeAlert_3: 'Вашият специалист отказа заявката Ви',
  doctorStatusChangeNativeAlert_4: 'Връзката с Вашия специалист е прекратена',
  doctorStatusChangeNativeAlert_5: 'Вашият специалист приключи лечението Ви',
  caseTakenNativeAlert: 'Специалист пое Вашето запитване',
  successPaymentNativeAlert: 'Плащането е успешно',
  doctorStatusChangeNativeAlert_2_5: 'Има промяна във връзката с Вашия специалист',
  startVideoCallNativeAlert: 'Входящ видеоразговор',
  endVideoCallNativeAlert: 'Видеоразговорът приключи',
  startAudioCallNativeAlert: 'Входящ аудиоразговор',
  endAudioCallNativeAlert: 'Аудиоразговорът приключи',

  emailGreeting: 'Здравейте, {username},',
  emailGoodBye: 'Поздрави,\nЕкипът на Vemora',
  viewConsultationText: 'Към консултацията',
  joinVideoCallText: 'Включи се във видеоразговора',
  appointmentReminderEmailText: 'Напомняме Ви за Вашия час при {other_name} във Vemora: {apt_time}.',
  appointmentReminderEmailTextNoName: 'Напомняме Ви за Вашия час във Vemora: {apt_time}.',
  appointmentReminderExplainerText:
    'Няколко минути преди часа отворете приложението Vemora на телефона си или app.vemora.example на компютъра си.\nМоля, уверете се, че интернет връзката Ви е добра, и разрешете достъп до камерата и микрофона.',

  medicalFormEmailSubject: 'Въпросник от Vemora',
  mailTemplateHello: 'Здравейте,',
  mailTemplateText: 'В този имейл ще намерите попълнен въпросник.',
  downloadTheVemoraApp:
    'Изтеглете приложението <a href="vemora_link">Vemora</a>. Ако сте специалист, изтеглете <a href="vemoraMd_link">Vemora MD</a>.',
  downloadVemoraForPatients:
    'Изтеглете <a href="vemora_link">Vemora</a> – приложението за пациенти. За специалисти е <a href="vemoraMd_link">Vemora MD</a>.',

  exportEmailSubject: 'Вашите данни от Vemora',
  exportEmailText: 'Данните, които поискахте, са готови. Вече можете да ги изтеглите от Vemora:',
  exportErrorEmailText:
    'За съжаление не успяхме да подготвим данните, които поискахте.\nМоля, поискайте ги отново във Vemora. Ако пак не се получи, свържете се с нас и ще Ви помогнем.',

  verifyEmailSubject: 'Потвърдете имейла си',
  verifyEmailHeading: 'Потвърдете имейла си',
  verifyEmailText: 'Въведете този код във Vemora, за да потвърдите имейла си:',
  emailCodeSent: 'Изпратихме имейл с 6-цифрен код за потвърждение на ',
  enterEmailCode: 'Въведете кода за потвърждение',
  verify: 'Потвърди',
  verifyEmailInstruction:
    'Ако не сте получили имейл, моля, проверете дали сте въвели адреса си правилно и погледнете в папката за спам',
  verifyEmailLinkText: 'Можете да потвърдите имейла си и с този линк:',
  verifyEmailLinkLabel: 'Потвърди имейла',

  prescriptionEmailSubject: 'Рецепта от Vemora',
  prescriptionEmailText: 'Получихте рецепта чрез Vemora.',

  unreadMessagesEmailSubject: 'Непрочетени съобщения във Vemora',
  unreadMessagesEmailLink: 'Прочети съобщенията',
  unreadMessagesOneEmailText: 'Имате непрочетено съобщение във Vemora.',
  unreadMessagesManyEmailText: 'Имате {count} непрочетени съобщения във Vemora.',
  unreadMessagesOneEmailText2: 'Отворете разговора, за да го прочетете и да отговорите.',
  unreadMessagesManyEmailText2: 'Отворете разговорите си, за да ги прочетете и да отговорите.',

  receiptEmailSubject: 'Вашата разписка от Vemora',
  receiptEmailText: 'Благодарим Ви за плащането във Vemora. Това е разписката за консултацията с Вашия специалист:',
  receiptEmailNoDoctorText: 'Благодарим Ви за плащането във Vemora. Това е Вашата разписка:',
  receiptEmailNameCol: 'Услуга',
  receiptEmailAmountCol: 'Сума',
  receiptEmailTotalLabel: 'Общо',
  receiptEmailAnswerInfo: 'Ще Ви уведомим веднага щом специалистът Ви отговори.',
  receiptEmailRegistration1: 'Акаунтът Ви във Vemora е регистриран с {userEmail}.',
  receiptEmailRegistration2: 'За да прочетете отговора, влезте във Vemora с {userEmail}.',

  refundText: 'Възстановена сума',
  refundEmailSubject: 'Възстановена сума от Vemora',
  refundEmailText: 'Възстановихме Ви плащането във Vemora за консултацията с Вашия специалист:',
  refundEmailNoDoctorText: 'Възстановихме Ви плащането във Vemora:',

  emailMfaSubject: 'Двуфакторно удостоверяване',
  emailOnMfaText:
    'Отсега нататък при всяко влизане във Vemora ще Ви трябва и допълнителен код.\nАко не сте го включили Вие, моля, сменете паролата си и се свържете с нас.',
  emailOnMfaHeading: 'Двуфакторното удостоверяване е включено',
  emailOffMfaText:
    'Вече не Ви трябва допълнителен код, за да влезете във Vemora.\nАко не сте го изключили Вие, моля, сменете паролата си и се свържете с нас.',
  emailOffMfaHeading: 'Двуфакторното удостоверяване е изключено',

  emailRegistrationSubject: 'Добре дошли във Vemora',
  emailRegistrationText: 'Благодарим Ви, че се регистрирахте във Vemora. Радваме се, че сте с нас.',
  emailRegistrationInfo: 'Моля, запазете този имейл. В него пише как да влизате в акаунта си.',
  emailRegistrationNotAmazonAccountWithEmail:
    'Регистрирахте се чрез друга услуга, като Google, Facebook или Apple, с имейл {user_email}.',
  emailRegistrationNotAmazonAccount: 'Регистрирахте се чрез друга услуга, като Google, Facebook или Apple.',
  emailRegistrationNotAmazonAdvice: 'Моля, влизайте във Vemora винаги чрез същата услуга.',
  emailRegistrationAmazonAccount: 'Регистрирахте се с имейл {user_email} и парола.',
  emailRegistrationAmazonAdvice: 'Моля, влизайте във Vemora винаги с тях.',
  emailRegistrationAdvice2: '',
  emailRegistrationButton: 'Да започваме',

  openVemoraToRead: 'Отворете Vemora, за да го прочетете',
  vemoraNotifications: 'Известия от Vemora',
  vemoraPass: 'Vemora Pass',
  vemoraPassReminders: 'Напомняния',
  vemoraPassMessages: 'Съобщения във Vemora',
  vemoraPassChange: 'Vemora: %@',
  vemoraPassGoTo: 'Към приложението',
  vemoraPassClick: 'Докоснете тук, за да отворите Vemora',
  vemoraNewMessage: 'Ново съобщение',

  unsubText: 'Не искате да получавате тези имейли? ',
  unsubButtonText: 'Отписване',

  relatedProfileEmailSubject: 'Покана за присъединяване към семейство',
  relatedProfileEmailText:
    'Ваш близък Ви кани да се присъедините към семейството му.\nЗапазвате собствения си акаунт и само Вие можете да го редактирате.',
  relatedProfileEmailBtn: 'Приеми поканата',

  resetPasswordEmailSubject: 'Смяна на паролата Ви за Vemora',
  resetPasswordEmailText: 'Въведете този код във Vemora, за да изберете нова парола:',
  resetPasswordSmsMessage: 'Вашият код за смяна на паролата е {####}',
  smsUnreadMessages: 'Имате непрочетени съобщения във Vemora MD',
} satisfies Partial<typeof en>;
