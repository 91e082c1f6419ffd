/*
 * Holds the German counterpart of the English mail and notification table, under the same flat
 * keys, so that code can pick a text by key whatever the language. The type-only import ties the
 * two together at compile time and leaves nothing behind at run time. A new text therefore starts
 * in the English table: a key added only here fails the check at the end of the object. Renaming
 * or removing an English key likewise breaks the build here until this table follows, whereas a
 * newly added English key raises no error.
 */
import type en from './en.ts';

/**
 * Some punctuation and spacing in these strings matters. emailCodeSent and unsubText end in a
 * space so that whatever is appended, such as an address, does not run into the last word;
 * trimming it would join the two. The \n sequences are real line breaks inside one string, which
 * HTML shows as ordinary spaces unless they are converted or styled. In the download texts,
 * vemora_link and vemoraMd_link stand where a URL belongs and must stay untranslated, with their
 * anchor tags intact. The curly apostrophe in "Los geht’s" keeps the single-quoted literal from
 * ending early, as a straight one would.
 */
export default {
  newMessageNativeAlert: 'Sie haben eine neue Nachricht',
  unreadMessageNativeAlert: 'Sie haben eine ungelesene Nachricht',
  conclusionNativeAlert: 'Ihr Spezialist hat Ihnen einen Abschlussbericht gesendet',
  doctorStatusChangeNativeAlert_2: 'Ihr Spezialist hat Ihre Anfrage angenommen',
  doctorStatusChangeNativeAlert_3: 'Ihr Spezialist hat Ihre Anfrage abgelehnt',
  doctorStatusChangeNativeAlert_4: 'Ihr Spezialist hat die Verbindung zu Ihnen beendet',
  doctorStatusChangeNativeAlert_5: 'Ihr Spezialist hat die Betreuung abgeschlossen',
  caseTakenNativeAlert: 'Ein Spezialist hat Ihr Anliegen übernommen',
  successPaymentNativeAlert: 'Die Zahlung war erfolgreich',
  doctorStatusChangeNativeAlert_2_5: 'Die Verbindung zu Ihrem Spezialisten hat sich geändert',
  startVideoCallNativeAlert: 'Eingehender Videoanruf',
  endVideoCallNativeAlert: 'Der Videoanruf ist beendet',
  startAudioCallNativeAlert: 'Eingehender Sprachanruf',
  endAudioCallNativeAlert: 'Der Sprachanruf ist beendet',

  emailGreeting: 'Guten Tag {username}!',
  emailGoodBye: 'Herzliche Grüße\nIhr Vemora-Team',
  viewConsultationText: 'Konsultation ansehen',
  joinVideoCallText: 'Am Videoanruf teilnehmen',
  appointmentReminderEmailText: 'Wir erinnern Sie an Ihren Termin bei Vemora mit {other_name}: {apt_time}.',
  appointmentReminderEmailTextNoName: 'Wir erinnern Sie an Ihren Termin bei Vemora: {apt_time}.',
  appointmentReminderExplainerText:
    'Öffnen Sie ein paar Minuten vor dem Termin die Vemora-App auf Ihrem Handy oder am Computer die Seite app.vemora.example.\nBitte achten Sie auf eine gute Internetverbindung und erlauben Sie den Zugriff auf Kamera und Mikrofon.',

  medicalFormEmailSubject: 'Medizinischer Fragebogen von Vemora',
  mailTemplateHello: 'Guten Tag!',
  mailTemplateText: 'Diese E-Mail enthält einen ausgefüllten medizinischen Fragebogen.',
  downloadTheVemoraApp:
    'Laden Sie die App <a href="vemora_link">Vemora</a> herunter. Für Spezialisten gibt es die App <a href="vemoraMd_link">Vemora MD</a>.',
  downloadVemoraForPatients:
    'Laden Sie <a href="vemora_link">Vemora</a> herunter, die App für Patienten. Spezialisten nutzen <a href="vemoraMd_link">Vemora MD</a>.',

  exportEmailSubject: 'Ihre Daten von Vemora',
  exportEmailText: 'Die angeforderten Daten liegen bereit. Sie können sie jetzt von Vemora herunterladen:',
  exportErrorEmailText:
    'Leider konnten wir die angeforderten Daten nicht zusammenstellen.\nBitte fordern Sie sie in Vemora noch einmal an. Falls es wieder nicht klappt, melden Sie sich bei uns. Wir helfen Ihnen gern.',

  verifyEmailSubject: 'Bitte bestätigen Sie Ihre E-Mail-Adresse',
  verifyEmailHeading: 'E-Mail-Adresse bestätigen',
  verifyEmailText: 'Geben Sie diesen Code in Vemora ein, um Ihre E-Mail-Adresse zu bestätigen:',
  emailCodeSent: 'Wir haben eine E-Mail mit einem 6-stelligen Bestätigungscode gesendet an ',
  enterEmailCode: 'Bestätigungscode eingeben',
  verify: 'Bestätigen',
  verifyEmailInstruction:
    'Keine E-Mail erhalten? Bitte prüfen Sie, ob die Adresse stimmt, und sehen Sie auch im Spam-Ordner nach.',
  verifyEmailLinkText: 'Sie können Ihre E-Mail-Adresse auch über diesen Link bestätigen:',
  verifyEmailLinkLabel: 'E-Mail-Adresse bestätigen',

  prescriptionEmailSubject: 'Rezept von Vemora',
  prescriptionEmailText: 'Sie haben über Vemora ein Rezept erhalten.',

  unreadMessagesEmailSubject: 'Ungelesene Nachrichten in Vemora',
  unreadMessagesEmailLink: 'Nachrichten lesen',
  unreadMessagesOneEmailText: 'Sie haben eine ungelesene Nachricht in Vemora.',
  unreadMessagesManyEmailText: 'Sie haben {count} ungelesene Nachrichten in Vemora.',
  unreadMessagesOneEmailText2: 'Öffnen Sie das Gespräch, um sie zu lesen und zu antworten.',
  unreadMessagesManyEmailText2: 'Öffnen Sie Ihre Gespräche, um sie zu lesen und zu antworten.',

  receiptEmailSubject: 'Ihre Quittung von Vemora',
  receiptEmailText:
    'Vielen Dank für Ihre Zahlung bei Vemora. Hier ist die Quittung für die Konsultation bei Ihrem Spezialisten:',
  receiptEmailNoDoctorText: 'Vielen Dank für Ihre Zahlung bei Vemora. Hier ist Ihre Quittung:',
  receiptEmailNameCol: 'Leistung',
  receiptEmailAmountCol: 'Betrag',
  receiptEmailTotalLabel: 'Summe',
  receiptEmailAnswerInfo: 'Wir geben Ihnen Bescheid, sobald Ihr Spezialist antwortet.',
  receiptEmailRegistration1: 'Ihr Vemora-Konto ist mit der Adresse {userEmail} registriert.',
  receiptEmailRegistration2: 'Um die Antwort zu lesen, melden Sie sich bei Vemora mit {userEmail} an.',

  refundText: 'Erstattung',
  refundEmailSubject: 'Ihre Erstattung von Vemora',
  refundEmailText: 'Wir haben Ihnen die Zahlung bei Vemora für die Konsultation bei Ihrem Spezialisten erstattet:',
  refundEmailNoDoctorText: 'Wir haben Ihnen Ihre Zahlung bei Vemora erstattet:',

  emailMfaSubject: 'Zwei-Faktor-Authentifizierung',
  emailOnMfaText:
    'Ab jetzt brauchen Sie bei jeder Anmeldung bei Vemora zusätzlich einen Code.\nFalls Sie das nicht selbst eingeschaltet haben, ändern Sie bitte Ihr Passwort und melden Sie sich bei uns.',
  emailOnMfaHeading: 'Die Zwei-Faktor-Authentifizierung ist eingeschaltet',
  emailOffMfaText:
    'Für die Anmeldung bei Vemora brauchen Sie keinen zusätzlichen Code mehr.\nFalls Sie das nicht selbst ausgeschaltet haben, ändern Sie bitte Ihr Passwort und melden Sie sich bei uns.',
  emailOffMfaHeading: 'Die Zwei-Faktor-Authentifizierung ist ausgeschaltet',

  emailRegistrationSubject: 'Willkommen bei Vemora',
  emailRegistrationText: 'Vielen Dank für Ihre Registrierung bei Vemora. Schön, dass Sie da sind!',
  emailRegistrationInfo: 'Bitte heben Sie diese E-Mail auf. Hier steht, wie Sie sich anmelden.',
  emailRegistrationNotAmazonAccountWithEmail:
    'Sie haben sich über einen anderen Dienst wie Google, Facebook oder Apple registriert, und zwar mit der Adresse {user_email}.',
  emailRegistrationNotAmazonAccount:
    'Sie haben sich über einen anderen Dienst wie Google, Facebook oder Apple registriert.',
  emailRegistrationNotAmazonAdvice: 'Bitte melden Sie sich bei Vemora immer über denselben Dienst an.',
  emailRegistrationAmazonAccount: 'Sie haben sich mit der Adresse {user_email} und einem Passwort registriert.',
  emailRegistrationAmazonAdvice: 'Bitte melden Sie sich bei Vemora immer damit an.',
  emailRegistrationAdvice2: '',
  emailRegistrationButton: 'Los geht’s',

  openVemoraToRead: 'Zum Lesen Vemora öffnen',
  vemoraNotifications: 'Benachrichtigungen von Vemora',
  vemoraPass: 'Vemora Pass',
  vemoraPassReminders: 'Erinnerungen',
  vemoraPassMessages: 'Nachrichten in Vemora',
  vemoraPassChange: 'Vemora: %@',
  vemoraPassGoTo: 'Zur App',
  vemoraPassClick: 'Hier tippen, um Vemora zu öffnen',
  vemoraNewMessage: 'Neue Nachricht',

  unsubText: 'Sie möchten diese E-Mails nicht mehr erhalten? ',
  unsubButtonText: 'Abbestellen',

  relatedProfileEmailSubject: 'Einladung in eine Familie',
  relatedProfileEmailText:
    'Ein Familienmitglied hat Sie eingeladen, seiner Familie beizutreten.\nSie behalten Ihr eigenes Konto, und nur Sie können es bearbeiten.',
  relatedProfileEmailBtn: 'Einladung annehmen',

  resetPasswordEmailSubject: 'Ihr Vemora-Passwort zurücksetzen',
  resetPasswordEmailText: 'Geben Sie diesen Code in Vemora ein, um ein neues Passwort festzulegen:',
  resetPasswordSmsMessage: 'Ihr Code zum Zurücksetzen des Passworts lautet {####}',
  smsUnreadMessages: 'Sie haben ungelesene Nachrichten in Vemora MD',
} satisfies Partial<typeof en>;
