/*
 * Polish texts for phone alerts, e-mails and text messages, kept as one flat table from key to
 * text. The English table is imported as a type only, so it costs nothing at run time and serves
 * just to check the keys below. Parts in braces, %@ and the href values of the links are slots or
 * markers, not words, and stay as they are in English. The product has its own name in Polish,
 * while keys and link markers keep the spelling that all languages share.
 */
import type en from './en.ts';

/**
 * With satisfies, a key that the English table lacks is a type error, while Partial lets a key be
 * left out. Slot names are copied letter by letter: the receipt texts use {userEmail}, the
 * registration texts {user_email}, and the two are not interchangeable. The closing space of
 * emailCodeSent and unsubText belongs to the text, because something follows it.
 * unreadMessagesManyEmailText puts {count} after a colon, so one sentence fits 2, 5 or 22, numbers
 * after which Polish would need different word forms.
 */
export default {
  newMessageNativeAlert: 'Masz nową wiadomość',
  unreadMessageNativeAlert: 'Masz nieprzeczytaną wiadomość',
  conclusionNativeAlert: 'Masz nowe podsumowanie od specjalisty',
  doctorStatusChangeNativeAlert_2: 'Specjalista przyjął Twoją prośbę',
  doctorStatusChangeNativeAlert_3: 'Specjalista odrzucił Twoją prośbę',
  doctorStatusChangeNativeAlert_4: 'Specjalista zakończył kontakt z Tobą',
  doctorStatusChangeNativeAlert_5: 'Specjalista zakończył opiekę nad Tobą',
  caseTakenNativeAlert: 'Twoim zgłoszeniem zajmuje się już specjalista',
  successPaymentNativeAlert: 'Płatność się powiodła',
  doctorStatusChangeNativeAlert_2_5: 'Zmienił się status Twojego kontaktu ze specjalistą',
  startVideoCallNativeAlert: 'Przychodząca rozmowa wideo',
  endVideoCallNativeAlert: 'Rozmowa wideo została zakończona',
  startAudioCallNativeAlert: 'Przychodząca rozmowa głosowa',
  endAudioCallNativeAlert: 'Rozmowa głosowa została zakończona',

  emailGreeting: 'Dzień dobry, {username}!',
  emailGoodBye: 'Pozdrawiamy\nZespół Telvarion',
  viewConsultationText: 'Zobacz konsultację',
  joinVideoCallText: 'Dołącz do rozmowy wideo',
  appointmentReminderEmailText: 'Przypominamy o wizycie w Telvarion – {other_name}, {apt_time}.',
  appointmentReminderEmailTextNoName: 'Przypominamy o wizycie w Telvarion: {apt_time}.',
  appointmentReminderExplainerText:
    'Kilka minut przed wizytą otwórz aplikację Telvarion na telefonie lub stronę app.vemora.example na komputerze.\nSprawdź, czy masz dobre połączenie z internetem, i zezwól na dostęp do kamery i mikrofonu.',

  medicalFormEmailSubject: 'Formularz medyczny z Telvarion',
  mailTemplateHello: 'Dzień dobry!',
  mailTemplateText: 'W tej wiadomości znajduje się wypełniony formularz medyczny.',
  downloadTheVemoraApp:
    'Pobierz aplikację <a href="vemora_link">Telvarion</a>. Dla specjalistów jest osobna aplikacja <a href="vemoraMd_link">Telvarion</a>.',
  downloadVemoraForPatients:
    'Pobierz <a href="vemora_link">Telvarion</a>, aplikację dla pacjentów. Specjaliści korzystają z <a href="vemoraMd_link">Telvarion dla specjalistów</a>.',

  exportEmailSubject: 'Twoje dane z Telvarion',
  exportEmailText: 'Dane, o które prosisz, są gotowe. Możesz je teraz pobrać z Telvarion:',
  exportErrorEmailText:
    'Przepraszamy, nie udało się przygotować Twoich danych.\nPoproś o nie w Telvarion jeszcze raz. Jeśli problem się powtórzy, skontaktuj się z nami, a pomożemy.',

  verifyEmailSubject: 'Potwierdź swój e-mail',
  verifyEmailHeading: 'Potwierdź swój e-mail',
  verifyEmailText: 'Wpisz ten kod w Telvarion, aby potwierdzić swój e-mail:',
  emailCodeSent: 'E-mail z 6-cyfrowym kodem weryfikacyjnym został wysłany na adres ',
  enterEmailCode: 'Wpisz kod weryfikacyjny',
  verify: 'Potwierdź',
  verifyEmailInstruction:
    'Jeśli wiadomość nie dotarła, sprawdź, czy podany adres jest prawidłowy, i zajrzyj do folderu ze spamem',
  verifyEmailLinkText: 'Możesz też potwierdzić swój e-mail, korzystając z tego linku:',
  verifyEmailLinkLabel: 'Potwierdź e-mail',

  prescriptionEmailSubject: 'Recepta z Telvarion',
  prescriptionEmailText: 'Masz nową receptę przesłaną przez Telvarion.',

  unreadMessagesEmailSubject: 'Nieprzeczytane wiadomości w Telvarion',
  unreadMessagesEmailLink: 'Przeczytaj wiadomości',
  unreadMessagesOneEmailText: 'Masz nieprzeczytaną wiadomość w Telvarion.',
  unreadMessagesManyEmailText: 'Liczba nieprzeczytanych wiadomości w Telvarion: {count}.',
  unreadMessagesOneEmailText2: 'Otwórz rozmowę, aby ją przeczytać i odpowiedzieć.',
  unreadMessagesManyEmailText2: 'Otwórz swoje rozmowy, aby je przeczytać i odpowiedzieć.',

  receiptEmailSubject: 'Potwierdzenie płatności w Telvarion',
  receiptEmailText: 'Dziękujemy za płatność w Telvarion. Oto potwierdzenie płatności za konsultację ze specjalistą:',
  receiptEmailNoDoctorText: 'Dziękujemy za płatność w Telvarion. Oto potwierdzenie:',
  receiptEmailNameCol: 'Usługa',
  receiptEmailAmountCol: 'Kwota',
  receiptEmailTotalLabel: 'Razem',
  receiptEmailAnswerInfo: 'Damy znać, gdy tylko specjalista odpowie.',
  receiptEmailRegistration1: 'Twoje konto Telvarion jest zarejestrowane na adres {userEmail}.',
  receiptEmailRegistration2: 'Aby przeczytać odpowiedź, zaloguj się do Telvarion adresem {userEmail}.',

  refundText: 'Zwrot',
  refundEmailSubject: 'Zwrot płatności z Telvarion',
  refundEmailText: 'Zwróciliśmy Twoją płatność w Telvarion za konsultację ze specjalistą:',
  refundEmailNoDoctorText: 'Zwróciliśmy Twoją płatność w Telvarion:',

  emailMfaSubject: 'Uwierzytelnianie dwuskładnikowe',
  emailOnMfaText:
    'Od teraz przy każdym logowaniu do Telvarion potrzebny będzie dodatkowy kod.\nJeśli to nie Ty, zmień hasło i skontaktuj się z nami.',
  emailOnMfaHeading: 'Uwierzytelnianie dwuskładnikowe jest włączone',
  emailOffMfaText:
    'Przy logowaniu do Telvarion nie trzeba już podawać dodatkowego kodu.\nJeśli to nie Ty, zmień hasło i skontaktuj się z nami.',
  emailOffMfaHeading: 'Uwierzytelnianie dwuskładnikowe jest wyłączone',

  emailRegistrationSubject: 'Witamy w Telvarion',
  emailRegistrationText: 'Dziękujemy za rejestrację w Telvarion. Cieszymy się, że jesteś z nami.',
  emailRegistrationInfo: 'Zachowaj tę wiadomość. Znajdziesz w niej informację, jak się logować.',
  emailRegistrationNotAmazonAccountWithEmail:
    'Twoje konto zostało założone przez inną usługę, taką jak Google, Facebook lub Apple, z adresem {user_email}.',
  emailRegistrationNotAmazonAccount:
    'Twoje konto zostało założone przez inną usługę, taką jak Google, Facebook lub Apple.',
  emailRegistrationNotAmazonAdvice: 'Zawsze loguj się do Telvarion przez tę samą usługę.',
  emailRegistrationAmazonAccount: 'Twoje konto zostało założone z adresem {user_email} i hasłem.',
  emailRegistrationAmazonAdvice: 'Używaj ich przy każdym logowaniu do Telvarion.',
  emailRegistrationAdvice2: '',
  emailRegistrationButton: 'Zaczynamy',

  openVemoraToRead: 'Otwórz Telvarion, aby przeczytać',
  vemoraNotifications: 'Powiadomienia z Telvarion',
  vemoraPass: 'Telvarion Pass',
  vemoraPassReminders: 'Przypomnienia',
  vemoraPassMessages: 'Wiadomości w Telvarion',
  vemoraPassChange: 'Telvarion: %@',
  vemoraPassGoTo: 'Przejdź do aplikacji',
  vemoraPassClick: 'Dotknij tutaj, aby otworzyć Telvarion',
  vemoraNewMessage: 'Nowa wiadomość',

  unsubText: 'Nie chcesz otrzymywać tych wiadomości? ',
  unsubButtonText: 'Wypisz się',

  relatedProfileEmailSubject: 'Zaproszenie do rodziny',
  relatedProfileEmailText:
    'Ktoś z bliskich zaprasza Cię do swojej rodziny.\nZachowujesz własne konto i tylko Ty możesz je edytować.',
  relatedProfileEmailBtn: 'Przyjmij zaproszenie',

  resetPasswordEmailSubject: 'Zmiana hasła do Telvarion',
  resetPasswordEmailText: 'Wpisz ten kod w Telvarion, aby ustawić nowe hasło:',
  resetPasswordSmsMessage: 'Twój kod do zmiany hasła to {####}',
  smsUnreadMessages: 'Masz nieprzeczytane wiadomości w Telvarion',
} satisfies Partial<typeof en>;
