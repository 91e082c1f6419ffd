/*
 * Supplies the German texts for video and voice calls: invitations, the waiting room, controls,
 * recordings, and problems with devices or the connection. The English table is imported only for
 * its type, which rejects unknown keys but lets a translation omit some. Many texts exist twice,
 * once for video calls and once for voice calls with "audio" in the key, so a change of wording
 * often concerns both. Users are addressed with the formal "Sie" throughout.
 */
import type en from './en.ts';

/**
 * Keep "{0}" when rewording: `format` puts its first value there, so "{0} ist in diesem Anruf"
 * with "Ana" gives "Ana ist in diesem Anruf". Some texts are only pieces of a sentence. "Bitte
 * akzeptieren Sie die" needs a noun that fits its article, and the text about privacy ends with a
 * space because more words follow. Write "Vemora" with exactly this spelling, because the
 * replacement of product names is case-sensitive. The 10 minutes of the waiting room are plain
 * text, so they don't follow a change of the opening time.
 */
export default {
  callRequestUpdateApp: 'Sie haben einen Videoanruf. Bitte aktualisieren Sie Vemora, um teilzunehmen.',
  callRequestStartSent: 'Sie haben einen Videoanruf gestartet',
  callRequestJoined: 'Sie haben am Videoanruf teilgenommen',
  callRequestMissed: 'Verpasster Videoanruf',
  callRequestEndSent: 'Sie haben den Videoanruf beendet',
  joinVideoCall: 'Am Videoanruf teilnehmen',
  startVideoCall: 'Videoanruf starten',
  join: 'Teilnehmen',
  callEnded: 'Der Videoanruf ist beendet',
  videoCall: 'Videoanruf',
  waitCallMessage: 'Der Anruf beginnt gleich …',
  videoCallWaiting: 'In einem Videoanruf wartet jemand auf Sie',
  isCalling: 'ruft an …',
  videoCallNotSupported:
    'Video- und Sprachanrufe sind auf diesem Gerät nicht möglich. Bitte aktualisieren Sie Ihr Gerät, sobald Sie können.',

  waitingRoom: 'Wartezimmer',
  waitingRoomTitle: 'Ihr Termin',
  waitingRoomClosedTitle: 'Das Wartezimmer ist noch geschlossen',
  waitingRoomOpenOtherDescription: 'Bitte warten Sie hier. Der Anruf beginnt, sobald die anderen da sind.',
  patientWaitingInRoom: '{0} ist im Wartezimmer und wartet auf Ihren Anruf',
  beforeJoin: 'Bevor Sie teilnehmen',
  beforeContinue: 'Bevor es weitergeht',
  termsAndConditionsHeader1: 'Bitte akzeptieren Sie die',
  termsAndConditionsHeader2: 'Nutzungsbedingungen',
  termsAndConditionsHeader3: '',
  termsAndConditionsUsePrivacy: 'Mit der Nutzung von Vemora akzeptieren Sie unsere ',
  acceptTerms: 'Akzeptieren',

  acceptVideoCall: 'Annehmen',
  dismissVideoCall: 'Ablehnen',
  dr: 'Dr.',
  assProf: 'Assoz. Prof.',
  proff: 'Prof.',
  labelSignature: 'Unterschrift',

  audioCallRequestUpdateApp: 'Sie haben einen Sprachanruf. Bitte aktualisieren Sie Vemora, um teilzunehmen.',
  audioCallRequestStartSent: 'Sie haben einen Sprachanruf gestartet',
  audioCallRequestJoined: 'Sie haben telefoniert',
  audioCallRequestMissed: 'Verpasster Sprachanruf',
  audioCallRequestEndSent: 'Sie haben den Sprachanruf beendet',
  joinAudioCall: 'Am Sprachanruf teilnehmen',
  audioCallEnded: 'Der Sprachanruf ist beendet',
  audioCall: 'Sprachanruf',
  waitAudioCallMessage: 'Der Sprachanruf beginnt gleich …',
  returnToTheCall: 'Zurück zum Anruf',

  shareVideoLinkDesc: 'Mit diesem Link können Sie andere zum Videoanruf einladen',
  watchVideo: 'Video ansehen',
  videoCallRecording: 'Videoaufzeichnung',
  playAgain: 'Noch einmal abspielen',
  recordingReadyNotification: 'Die Aufzeichnung Ihres Anrufs ist fertig',
  contactEmailLabel: 'E-Mail-Adresse für Rückfragen',

  enableVideo: 'Kamera einschalten',
  disableVideo: 'Kamera ausschalten',
  unmuteVideo: 'Mikrofon einschalten',
  muteVideo: 'Mikrofon ausschalten',
  speakerOn: 'Lautsprecher einschalten',
  speakerOff: 'Lautsprecher ausschalten',
  shareScreen: 'Bildschirm teilen',
  stopSharingScreen: 'Bildschirm nicht mehr teilen',
  leaveCall: 'Anruf verlassen',
  inviteToCall: 'Zum Anruf einladen',
  switchCamera: 'Kamera wechseln',

  closeCallConfirmation: 'Möchten Sie den Videoanruf wirklich verlassen?',
  problemJoiningVideoCall: 'Die Verbindung zum Videoanruf hat nicht geklappt. Bitte versuchen Sie es noch einmal.',
  manualPermissionsVideoCall: 'Bitte erlauben Sie dieser App in den Einstellungen, Kamera und Mikrofon zu verwenden',
  micSwitchProblem: 'Das Mikrofon ließ sich nicht umschalten. Bitte versuchen Sie es noch einmal.',
  cameraSwitchProblem: 'Die Kamera ließ sich nicht umschalten. Bitte versuchen Sie es noch einmal.',
  videoNotSupportedOnOldAndroid:
    'Video- und Sprachanrufe sind auf diesem Gerät nicht möglich. Bitte aktualisieren Sie das Gerät.',
  closeAudioCallConfirmation: 'Möchten Sie den Sprachanruf wirklich verlassen?',
  problemJoiningAudioCall: 'Die Verbindung zum Sprachanruf hat nicht geklappt. Bitte versuchen Sie es noch einmal.',
  manualPermissionsAudioCall: 'Bitte erlauben Sie dieser App in den Einstellungen, das Mikrofon zu verwenden',

  callRequestCurrent: 'Laufender Videoanruf',
  audioCallRequestCurrent: 'Laufender Sprachanruf',
  currentlyJoinedInAnotherCall:
    'Sie sind gerade in einem anderen Anruf. Verlassen Sie ihn zuerst, um an diesem Anruf teilzunehmen.',
  recordingNotReady: 'Die Aufzeichnung ist noch nicht fertig. Bitte versuchen Sie es später noch einmal.',
  playRecordingInDektopMessage: 'Die Aufzeichnung können Sie am Computer ansehen. Bitte öffnen Sie die App dort.',
  waitVideoCallMessage: 'Der Videoanruf beginnt gleich …',

  waitingRoomOpenDescription: 'Bitte warten Sie hier. Ihr Spezialist weiß, dass Sie da sind, und ist gleich bei Ihnen.',
  waitingRoomDoctorJoined: '{0} ist in diesem Anruf',
  waitingRoomClosedDescription:
    'Das Wartezimmer öffnet 10 Minuten vor Ihrem Termin. Bitte kommen Sie dann wieder, wir sind für Sie da.',
  cameraErrorMessage:
    'Wir können nicht auf Ihre Kamera zugreifen. Schließen Sie alle Apps, die die Kamera verwenden könnten, und laden Sie die Seite neu.',

  callDevicesMissing:
    'Es wurde keine Kamera oder kein Mikrofon gefunden. Schließen Sie beides an und nehmen Sie wieder am Anruf teil.',
  callMicrophoneMissing: 'Es wurde kein Mikrofon gefunden. Schließen Sie eines an und nehmen Sie wieder am Anruf teil.',
  callDevicesBusy:
    'Eine andere App verwendet Ihre Kamera oder Ihr Mikrofon. Schließen Sie diese und nehmen Sie wieder am Anruf teil.',
  callMicrophoneBusy:
    'Eine andere App verwendet Ihr Mikrofon. Schließen Sie diese und nehmen Sie wieder am Anruf teil.',
  callCameraLost:
    'Ihre Kamera wurde getrennt. Der Anruf geht mit Ton weiter. Schließen Sie die Kamera wieder an und schalten Sie sie ein.',
  callMicrophoneLost:
    'Ihr Mikrofon wurde getrennt und niemand kann Sie hören. Schließen Sie es wieder an und schalten Sie es ein.',
  backToChat: 'Chat',
  callReconnecting: 'Verbindung wird wiederhergestellt …',
  ownPicture: 'Ihre Kamera',
  recordingNotSupported: 'Aufgezeichnete Videos können in dieser Version von Vemora nicht abgespielt werden.',
  participantLeft: 'Hat den Anruf verlassen',
  participantConnecting: 'Verbindung wird hergestellt …',
  participantMicrophoneOff: 'Mikrofon aus',
  participantCameraOff: 'Kamera aus',
  callParticipants: 'Im Anruf',
  callOffline: 'Ihre Verbindung ist unterbrochen. Sie wird wiederhergestellt …',
  callOnOtherDevice: 'Sie nehmen jetzt auf einem anderen Gerät an diesem Anruf teil. Dort geht er weiter.',
  callBeginsAgain: 'Es gibt einen neuen Anruf. Verbindung wird hergestellt …',
} satisfies Partial<typeof en>;
