/*
 * German texts for paying for consultations: by card, PayPal, voucher, deposit or subscription,
 * with the messages for payments that fail. Entries are plain strings, except for a few nested
 * tables whose inner keys are codes, such as the reasons for a declined payment or the states of a
 * subscription. The English table is imported as a type only and fixes which keys may stand here.
 * A nested table takes the place of the English one whole, so it has to carry every inner key
 * itself.
 */
import type en from './en.ts';

/**
 * Partial makes only the top-level keys optional; inside a nested table such as transactionErrors
 * a missing code is still a type error. Numbered slots belong to a value, not to a position:
 * subscriptionPaidLabel puts {1} before {0}, so with {0} as 29 € and {1} as 3. Mai it reads
 * "Bezahlt am 3. Mai, 29 €". One month has its own text without a slot, because planMonthsLabel is
 * plural: 3 gives "3 Monate". Number keys such as 540 are stored as strings, so a lookup by 540 or
 * by "540" finds the same text.
 */
export default {
  credits: 'Guthabenpunkte',
  credit: 'Guthabenpunkt',

  pay: 'Bezahlen',
  payWithCard: 'Mit Karte bezahlen',
  payWithVisaMastercard: 'Mit Visa/MasterCard bezahlen',
  payWithMada: 'Mit Mada bezahlen',
  payment: 'Zahlung',

  paymentRequestFor: 'Zahlungsanfrage für',
  doctorConsultation: 'Konsultation',
  paymentSent: 'Zahlung gesendet',
  paymentRejected: 'Zahlung abgelehnt',
  paymentRequested: 'Zahlung angefragt',
  doctorConsultations: 'Konsultationen',
  consultationPrice: 'Preis der Konsultation',
  willSendPaymentRequest: 'Sie erhalten eine Zahlungsanfrage',
  priceDescription:
    'Wenn die Konsultation kostenpflichtig ist, erhalten Sie vorher eine Zahlungsanfrage. Sie entscheiden, ob Sie sie annehmen.',
  freeFollowup: 'Nachfragen sind im Preis enthalten',
  onlineFaceToFace: 'Wenn stattdessen eine Untersuchung vor Ort nötig ist, zahlen Sie nichts.',
  noPrepayment: 'Keine Vorauszahlung nötig',
  whenCharge:
    'Wenn Sie mit Kreditkarte oder PayPal zahlen, reservieren wir den Betrag zunächst nur. Abgebucht wird er erst, wenn Sie die erste Antwort erhalten und die Konsultation beginnt.',
  getMedicalAdvice: 'Beschreiben Sie Ihre Beschwerden und holen Sie sich medizinischen Rat',
  emailForReceipt: 'E-Mail-Adresse für die Quittung',
  sendPaymentFor: 'Zahlung für',

  casePaymentCardTitle: 'Zahlung für Ihr Anliegen',
  casePaymentCardDesc: 'Sobald die Zahlung da ist, leiten wir Ihr Anliegen an einen Spezialisten weiter.',
  casePaymentCardPayButton: 'Jetzt bezahlen',
  caseRejectMessage:
    'Leider können die Spezialisten von Vemora bei diesem Anliegen online nicht helfen. Bitte lassen Sie sich in einer Praxis untersuchen.',
  payWithEllipsis: 'Bezahlen mit …',
  payWith: 'Bezahlen mit',
  casePendingDetails:
    'Sobald die Zahlung eingegangen ist, leiten wir Ihr Anliegen an einen Spezialisten weiter. Wenn Sie schon bezahlt haben, warten Sie bitte einen Moment.',
  casePending: 'Zahlung ausstehend',
  proceedToCasePayment: 'Weiter zur Zahlung',

  payPalSuccessTitle: 'Zahlung erfolgreich',
  payPalSuccessChange: 'Zahlungsart geändert',
  payPalSuccess: 'Vielen Dank, Ihre Zahlung ist eingegangen. Sie können diese Seite schließen.',
  payPalSuccessSubscription: 'Vielen Dank, Ihre Zahlung ist eingegangen. Sie können Ihr Abonnement jetzt nutzen.',
  payPalSuccessPaymentMethodChange: 'Ihre neue Zahlungsart ist gespeichert und gilt ab der nächsten Zahlung.',
  payPalCancelTitle: 'Zahlung abgebrochen',
  payPalCancelChange: 'Änderung abgebrochen',
  payPalCancel: 'Sie haben die Zahlung abgebrochen. Sie können es jederzeit noch einmal versuchen.',
  payPalCancelSubscription: 'Sie haben die Zahlung abgebrochen. Ihr Abonnement hat deshalb nicht begonnen.',
  payPalCancelPaymentMethodChange: 'Ihre Zahlungsart wurde nicht geändert.',
  payPalFailTitle: 'Zahlung fehlgeschlagen',
  payPalFail:
    'Ihre Zahlung konnte nicht ausgeführt werden. Bitte versuchen Sie es noch einmal oder wählen Sie eine andere Zahlungsart.',
  payPalFailSubscription:
    'Ihre Zahlung konnte nicht ausgeführt werden und Ihr Abonnement hat nicht begonnen. Bitte versuchen Sie es noch einmal oder wählen Sie eine andere Zahlungsart.',

  proceedConsultationPayment: 'Um mit der Konsultation fortzufahren, geben Sie bitte Ihre Zahlungsdaten ein',
  paidServicePaymentConfirmed: 'Die Zahlung ist bestätigt, die Konsultation geht weiter',
  whatConsultationInclude: 'Was gehört zur Konsultation und warum muss ich dafür bezahlen?',
  comprehensiveConsultation: 'Eine vollwertige Konsultation',
  comprehensiveConsultationDesc:
    'Sie bekommen mehr als eine kurze Antwort: Der Spezialist befasst sich mit Ihren Beschwerden, berät Sie zur Behandlung und beantwortet Ihre weiteren Fragen.',
  noChargeConsultation: 'Kostenlos, wenn Ihnen online nicht geholfen werden kann',
  noChargeConsultationDesc:
    'Wenn der Spezialist entscheidet, dass Ihnen online nicht geholfen werden kann und eine Untersuchung vor Ort nötig ist, zahlen Sie nichts.',
  whyPaidConsultation: 'Warum kosten manche Konsultationen etwas?',
  whyPaidConsultationDesc:
    'Der Spezialist nimmt sich für Sie genauso viel Zeit wie bei einem Termin in der Praxis. Diese Arbeit wird mit dem Preis vergütet.',

  whyRejectPayment: 'Warum haben Sie die Konsultation abgelehnt?',
  doctorWillNotSee: 'Der Spezialist sieht Ihre Antwort nicht',
  paymentFeedbackTitle: 'Sagen Sie uns, wenn Sie Bedenken zur Konsultation haben',
  paymentFeedback: 'Haben Sie Bedenken? Sagen Sie es uns',
  notSureHowConsultationWork: 'Ich weiß nicht genau, wie eine Online-Konsultation abläuft',
  myCaseNotForOnlineConsultation: 'Ich glaube, dass mir online nicht geholfen werden kann',
  wantVideoConsultation: 'Ich möchte die Konsultation lieber als Videoanruf',
  dontNeedConsultation: 'Ich brauche keine Konsultation, ich habe nur eine kurze Rückfrage',
  tooExpensiveConsultation: 'Die Online-Konsultation ist mir zu teuer',

  blockReasonDescription: {
    paymentRejected:
      'Vemora: Ihre Nachricht wurde nicht gesendet, weil noch eine Zahlungsanfrage offen ist. In den nächsten 24 Stunden können Sie diesem Spezialisten keine Nachrichten senden.',
    tooManyRequests:
      'Vemora: Ihre Nachricht wurde nicht gesendet, weil Sie bereits zwei Spezialisten gefragt haben. Bitte warten Sie deren Antworten ab, bevor Sie weitere anschreiben.',
    tooManyDuePayments:
      'Vemora: Ihre Nachricht wurde nicht gesendet, weil noch zwei Zahlungsanfragen offen sind. In den nächsten 24 Stunden können Sie Spezialisten keine Nachrichten senden.',
    prepaymentNeeded:
      'Vemora: Um mit diesem Spezialisten zu sprechen, ist eine Vorauszahlung nötig. Wenn Sie keine Möglichkeit zum Bezahlen sehen, laden Sie bitte die neueste Version der App herunter.',
  },

  processingConsultationPayment: 'Ihre Zahlung für die Konsultation wird bearbeitet',
  processingDepositPayment: 'Ihre Anzahlung wird bearbeitet',
  paymentWait: 'Wenn Sie schon bezahlt haben, warten Sie bitte einen Moment.',
  ifNotPaid: 'Noch nicht bezahlt? ',
  proceedToPayment: 'Weiter zur Zahlung',

  consultationDeposit: 'Anzahlung für die Konsultation',
  depositDescr1: 'Um eine Konsultation mit diesem Spezialisten zu beginnen, ist eine Anzahlung nötig.',
  depositDescr2:
    'Wenn der Spezialist entscheidet, dass Ihnen online nicht geholfen werden kann und eine Untersuchung vor Ort nötig ist, erhalten Sie die Anzahlung zurück.',
  depositDetails: 'wird vom Gesamtpreis der Konsultation abgezogen',
  paidDeposit: 'Geleistete Anzahlung',
  depositLabel: 'Anzahlung',
  fullPrepaymentLabel: 'Vorauszahlung',
  fullPrepaymentDescr1:
    'Um eine Konsultation mit diesem Spezialisten zu beginnen, zahlen Sie bitte den vollen Preis im Voraus.',
  fullPrepaymentDescr2:
    'Wenn der Spezialist entscheidet, dass Ihnen online nicht geholfen werden kann und eine Untersuchung vor Ort nötig ist, erhalten Sie Ihr Geld zurück.',
  lastMessageTextDepositPaid: 'Anzahlung geleistet',

  voucherTitle: 'Vemora-Gutschein',
  voucherTitleShort: 'Gutscheine und Versicherungspolicen',
  voucherDesc:
    'Vemora-Gutscheine sind vorausbezahlte Pakete, die Sie von unseren Partnern erhalten. Geben Sie Ihren Gutscheincode oder die Nummer Ihrer Versicherungspolice ein, und Sie haben Anspruch auf mehrere kostenlose Konsultationen bei bestimmten Spezialisten.',
  consultationsRemainingLabel: 'Verbleibende Konsultationen',
  addNewVoucher: 'Neuen Gutschein hinzufügen',
  voucherActiveLabel: 'Aktiv',
  voucherExpiredLabel: 'Abgelaufen',
  voucherDepletedLabel: 'Aufgebraucht',
  voucherCodeLabel: 'Code:',
  voucherExpiresOn: 'Gültig bis',
  voucherExpiredOn: 'Abgelaufen am',
  enterVoucherCodeLabel: 'Gutscheincode',
  voucherCodePlaceholder: 'Eingeben …',
  enterVoucher: 'Gutschein eingeben',
  payWithVoucherLabel: 'Mit Vemora-Gutschein bezahlen',
  paidWithVoucher: 'Mit Vemora-Gutschein bezahlt',
  filterPayWithVoucherLabel: 'Spezialisten, die Gutscheine annehmen',
  epayDisabledDesc:
    'Bei ePay ist keine automatische Rückerstattung möglich. Bitte wählen Sie eine andere Zahlungsart oder Antwortzeit.',
  remindersSetting: 'Erinnerungen an Behandlungen',

  nextConsultationPrepayment:
    'Ihre Konsultation ist beendet. Wenn Sie dem Spezialisten wieder schreiben möchten, beginnen Sie bitte eine neue Konsultation.',
  startNewConsultation: 'Neue Konsultation beginnen',
  subscribeButton: 'Abonnement abschließen',
  subscriptionTitle: 'Abonnement',
  subscriptionsTitle: 'Abonnements',
  subscriptionsEmpty: 'Sie haben noch keine Abonnements',
  choosePlanLabel: 'Wählen Sie ein Abonnement',
  prepaidSubscriptionMessage: 'Sie haben ein Abonnement bezahlt: {months_text}, {consultations_text}',
  planConsultationsLabel: '{0} Konsultationen',
  planOneMonthLabel: '1 Monat',
  planMonthsLabel: '{0} Monate',
  mySubscriptionLabel: 'Mein Abonnement',
  subscribedLabel: 'Mit Abonnement',
  subscribedLabelExpired: 'Abonnement abgelaufen',
  consultationPrepaymentDesc:
    'Um dem Spezialisten zu schreiben, beginnen Sie bitte eine neue Konsultation. Wenn Sie schon bezahlt haben, warten Sie einen Moment.',
  proceedToSubscriptionButton: 'Abonnement bei diesem Spezialisten',
  useSubscriptionDesc: 'Beginnen Sie mit Ihrem Abonnement eine neue Konsultation',
  payWithSubscrCreditLabel: 'Eine Konsultation aus Ihrem Abonnement nutzen',
  paidWithSubscrCredit: 'Über das Abonnement bezahlt',
  payConsultationButton: 'Konsultation bezahlen',
  payNewSubscriptionButton: 'Neues Abonnement bezahlen',

  confirmVisitTitle: 'Bestätigung',
  confirmVisitHeader: 'Kennen Sie diesen Spezialisten?',
  confirmVisitDesc:
    'Dieser Spezialist berät online nur Patienten, die schon persönlich bei ihm waren. Andernfalls kann er die Konsultation absagen.',
  confirmSubscriptionDesc:
    'Dieser Spezialist bietet Online-Konsultationen und Abonnements nur Patienten an, die schon persönlich bei ihm waren. Andernfalls kann er das Abonnement beenden.',
  confirmVisitCheckbox: 'Ich bestätige, dass ich diesen Spezialisten kenne und schon persönlich bei ihm war',
  subscriptionRejectedMessage: 'Ihre Abonnementanfrage wurde vom Spezialisten abgelehnt.',
  rejectedStateLabel: 'Abgelehnt',
  worksWithVisitedPatients: 'Online-Konsultationen gibt es hier erst nach einem persönlichen Termin',
  activeSubscrLabel: 'Aktiv',
  inactiveSubscrLabel: 'Inaktiv',
  subscriptionDesc:
    'Mit einem Abonnement erhalten Sie eine gewählte Anzahl von Online-Konsultationen zu einem günstigeren Preis.',

  cannotCancelPayment: 'Diese Zahlung kann nicht mehr storniert werden.',
  notActiveSubscription: 'Sie haben kein aktives Abonnement.',
  noRemainingConsultationsError: 'Sie haben keine Konsultationen mehr übrig.',
  voucherExpiredError: 'Dieser Gutschein ist abgelaufen.',
  voucherAlreadyClaimedError: 'Dieser Gutschein wurde bereits eingelöst.',

  videoPaymentAlert: 'Bitte bezahlen Sie Ihre Videokonsultation.',
  videoPaymentReminderText:
    'Sie haben eine Videokonsultation mit {other_name} gebucht, die noch bezahlt werden muss. Bitte öffnen Sie die Konsultation in Vemora, um zu bezahlen.',
  pendingPaymentLabel: 'Zahlung ausstehend',
  paidLabel: 'Bezahlt',
  payButton: 'Bezahlen',
  videoPaymentCanceledDesc: 'Die Videokonsultation wurde abgesagt. Die Zahlung wurde erstattet.',
  transactionErrors: {
    declined_card:
      'Die Bank hat die Zahlung abgelehnt, weil es ein Problem mit dieser Kreditkarte gibt. Bitte verwenden Sie eine andere Karte.',
    cvv_error:
      'Die Bank hat die Zahlung abgelehnt, weil die Deckung nicht ausreicht oder der CVV2/CVC2-Code falsch ist. Bitte versuchen Sie es noch einmal.',
    restricted_card:
      'Die Bank hat die Zahlung abgelehnt und verlangt, die Karte als verloren oder gestohlen zu melden. Bitte verwenden Sie eine andere Karte.',
    invalid_card_number: 'Ungültige Kartennummer. Bitte prüfen Sie die Kartendaten und versuchen Sie es noch einmal.',
    insufficient_funds: 'Die Deckung reicht nicht aus. Bitte verwenden Sie eine andere Karte.',
    expired_card:
      'Die Karte ist abgelaufen. Bitte prüfen Sie das eingegebene Ablaufdatum und versuchen Sie es noch einmal.',
    exceeded_limit:
      'Die Bank hat die Zahlung abgelehnt, weil sie das Kartenlimit überschreitet. Bitte verwenden Sie eine andere Karte.',
    exceeded_withdrawals_limits:
      'Mit dieser Karte sind zurzeit keine weiteren Zahlungen möglich. Bitte verwenden Sie eine andere Karte.',
    invalid_3D: 'Die 3D-Authentifizierung ist fehlgeschlagen.',
  },

  consultationLabel: 'Konsultation',
  ordavioPaymentDesc: 'Zahlung für Ihren Termin',

  addVoucherButton: 'Gutschein hinzufügen',
  useVoucherLabel: 'Gutschein einlösen',
  tapToAddVoucher: 'Tippen Sie, um den Gutschein hinzuzufügen',
  addVoucherFrom: 'Neuer Gutschein von',
  importVoucherClickToConnect: 'Klicken Sie, um den Gutschein hinzuzufügen',
  importVoucherCreateAccount: 'Erstellen Sie ein Vemora-Konto, um Ihren Gutschein einzulösen',
  importVoucherDesc: 'Mit diesem Gutschein erhalten Sie bereits bezahlte Konsultationen bei ausgewählten Spezialisten.',
  invalidVoucherLabel: 'Dieser Gutschein ist ungültig',

  paymentDetails: 'Zahlungsdaten',
  allTransactionsStripe: 'Alle Zahlungen werden sicher über Stripe abgewickelt.',
  cancelSubscription: 'Abonnement kündigen',
  confirmCancelSubscription: 'Möchten Sie das Abonnement wirklich kündigen?',
  subscriptionCreated: 'Abonnement abgeschlossen',
  subscriptionUpdated: 'Abonnement geändert',
  newSubscription: 'Neues Abonnement',
  chooseSubscriptionPlan: 'Wählen Sie ein Abonnement',
  cannotCombineCurrenciesError:
    'Abonnements in verschiedenen Währungen lassen sich nicht kombinieren. Bitte wählen Sie Angebote in derselben Währung.',

  voucherSectionDescription: '',
  invalidVoucherConsultationsCount: 'Bitte geben Sie eine gültige Anzahl von Konsultationen ein.',
  invalidVoucherUserCount: 'Bitte geben Sie eine gültige Anzahl von Nutzern ein.',
  invalidVoucherExpiryDate: 'Bitte geben Sie ein gültiges Ablaufdatum ein.',
  invalidVoucherMaxBookingDate: 'Bitte geben Sie ein gültiges Datum für den letztmöglichen Termin ein.',

  problemPayment: 'Bei der Zahlung ist ein Problem aufgetreten. Bitte versuchen Sie es noch einmal.',
  declinedTransactions: {
    100: 'Es ist ein Fehler aufgetreten. Bitte versuchen Sie es noch einmal.',
    450: 'Diese Zahlung wurde doppelt gesendet. Bitte versuchen Sie es später noch einmal.',
    500: 'Ihre Bank hat die Zahlung abgelehnt. Bitte versuchen Sie es noch einmal oder wenden Sie sich an Ihre Bank.',
    510: 'Zahlung abgelehnt. Die Kartennummer ist ungültig.',
    520: 'Zahlung abgelehnt. Das Ablaufdatum ist ungültig.',
    540: 'Zahlung abgelehnt, weil die Deckung nicht ausreicht.',
    626: 'Ihre Bank hat die Zahlung abgelehnt. Bitte versuchen Sie es noch einmal oder wenden Sie sich an Ihre Bank.',
    690: 'Zahlung abgelehnt, weil die Adresse nicht stimmt.',
  },
  generalDeclinedTransaction:
    'Die Zahlung wurde abgelehnt. Bitte versuchen Sie es noch einmal oder wenden Sie sich an Ihre Bank.',
  codeNotFound: 'Diesen Aktionscode gibt es nicht. Bitte versuchen Sie es noch einmal.',
  discount: 'Rabatt',

  paid: 'Bezahlt',
  rejected: 'Abgelehnt',
  confirmReject: 'Möchten Sie diese Konsultation wirklich ablehnen?',
  paymentLater: 'Später',
  paymentReject: 'Ablehnen',
  free: 'Nicht angegeben',
  selectPaymentProvider: 'Bitte wählen Sie eine Zahlungsart',
  threadPendingPayment: 'Zahlung ausstehend',

  prepaidConsultationHeader: 'Sie haben {0} für eine Konsultation bezahlt',
  prepaidDepositHeader: 'Sie haben {0} für eine Konsultation angezahlt',
  fullPrepaymentHelpTitle: 'Vorauszahlung',
  depositHelpTitle: 'Anzahlung für die Konsultation',
  vemoraDeposit: 'Vemora-Anzahlung',
  usedConsultationsText: '{0} von {1}',
  voucherNotFound: 'Zu diesem Code gibt es keinen Gutschein.',
  voucherPrepaidConsultationHeader: 'Sie haben eine Konsultation mit einem Vemora-Gutschein bezahlt',
  confirmContinueVoucher: 'Diese Konsultation wird mit Ihrem Vemora-Gutschein bezahlt. Möchten Sie fortfahren?',
  confirmPayVoucher: 'Möchten Sie mit Ihrem Vemora-Gutschein bezahlen?',
  filterWithVoucher: 'Mit Gutschein',
  filterWithoutVoucher: 'Ohne Gutschein',

  paymentSentLabel: 'Zahlung gesendet',
  paymentRejectedLabel: 'Konsultation abgelehnt',
  voucherNotUsed: 'Ihr Gutschein wurde nicht eingelöst.',
  cardNotUsed:
    'Ihre Karte wurde nicht belastet. Der reservierte Betrag ist wieder freigegeben und spätestens in 10 Tagen auf Ihrem Konto sichtbar (Zahlung und Rückzahlung erscheinen nicht als Buchungen).',
  confirmExtendPayment: 'Die Antwortzeit wird um {0} Stunden verlängert',
  confirmCancelPayment: 'Die Konsultation wird abgesagt. Sie erhalten Ihr Geld zurück.',
  transactionSystemError: 'Die Bank konnte die Zahlung nicht ausführen. Bitte versuchen Sie es noch einmal.',

  prepaidSubscriptionHeader: 'Sie haben ein Abonnement bezahlt',
  subscrCreditPrepaidConsultationLabel: 'Sie haben die Konsultation über Ihr Abonnement bezahlt',
  planDaysLabel: '{0} Tage',
  planWeeksLabel: '{0} Wochen',
  planYearsLabel: '{0} Jahre',
  planDiscountLabel: '{0} % sparen',
  subscriptionPaidLabel: 'Bezahlt am {1}, {0}',

  payVoucherButton: 'Mit Vemora-Gutschein bezahlen',
  paySubscrButton: 'Mit Ihrem Abonnement bezahlen',
  paymentPossibleOn: 'Sie können ab {date} bezahlen',
  videoPayWithin: 'Zahlungsfrist: {time}',
  videoPayWithinDesc: 'Wenn bis {time} keine Zahlung eingeht, wird der Termin abgesagt.',
  videoNoPaymentDesc: 'Der Termin wird abgesagt.',
  aptRefundDesc: '{0} wurden Ihnen erstattet.',
  addVoucherSuccess: 'Der Gutschein wurde hinzugefügt.',
  addVoucherGeneralError:
    'Der Gutschein konnte nicht hinzugefügt werden. Bitte versuchen Sie es noch einmal oder wenden Sie sich an unseren Support.',

  subscriptionDescription: 'Abonnement: {0}',
  nextOn: 'Nächste Zahlung am',
  endsOn: 'Endet am',
  endedOn: 'Beendet am',
  startedOn: 'Begonnen am',
  canceledOn: 'Gekündigt am',
  expiresOn: 'Gültig bis',
  subscriptionStatus: {
    active: 'Active',
    past_due: 'Past Due',
    unpaid: 'Unpaid',
    canceled: 'Canceled',
    incomplete: 'Incomplete',
    incomplete_expired: 'Incomplete Expired',
    trialing: 'Trialing',
  },
  subscriptionInterval: {
    day: 'Täglich',
    week: 'Wöchentlich',
    month: 'Monatlich',
    year: 'Jährlich',
  },
  payEveryInterval: 'Zahlung pro {0}',
  payEveryIntervalPlural: 'Zahlung alle {0}',
  oneTimeFee: 'Einmalige Gebühr',
  currencyAmount: '{0}{1}',
  proceedWithPayment: 'Weiter zur Zahlung',
  paymentCancel: 'Sie haben die Zahlung für die Konsultation abgebrochen',

  totalLimitExceededError: 'Das Gesamtlimit ist überschritten.',

  consultationsOfPeriod: 'Konsultationen:',
  voucherIsExpired: 'Dieser Gutschein ist abgelaufen.',
  voucherIsUsedUp: 'Dieser Gutschein ist aufgebraucht.',
  eWallet: 'E-Wallet',
  subscriptionState: {
    active: 'Aktiv',
    past_due: 'Zahlung überfällig',
    unpaid: 'Unbezahlt',
    canceled: 'Gekündigt',
    incomplete: 'Zahlung unvollständig',
    incomplete_expired: 'Nicht zustande gekommen',
    trialing: 'Probezeit',
  },
  nothingToPay: 'Hier gibt es nichts mehr zu bezahlen. Es wurde inzwischen bezahlt oder abgelehnt.',
  noLongerOverdue:
    'Jetzt wurde nichts geändert: Inzwischen hat der Spezialist geantwortet, oder Sie haben auf einem anderen Gerät entschieden.',
  creditNotUsed: 'Diese Konsultation bleibt in Ihrem Abonnement erhalten.',
  alreadySubscribed: 'Sie haben dieses Abonnement bereits.',
  paymentTakesLong:
    'Die Bestätigung dauert länger als sonst. Bitte bezahlen Sie vorerst nicht noch einmal. Sie können diese Seite schließen: Ihr Gespräch zeigt die Zahlung, sobald sie eingegangen ist.',
} satisfies Partial<typeof en>;
