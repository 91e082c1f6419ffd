/**
 * Defines the English mail and notification texts and, through its inferred type, the keys that
 * the translations may use. Without "as const" each value is typed as a plain string, so
 * translations can differ in wording while their keys are still checked. The table is spread into
 * one flat English object together with the other subjects, after documents and before vitals; a
 * key repeated across subjects would silently take the later value, so keys need to be unique
 * beyond this table. Changing a placeholder such as {apt_time} affects the translations and the
 * code that fills it, and the compiler reports neither.
 */
export default {
  newMessageNativeAlert: 'You have a new message',
  unreadMessageNativeAlert: 'You have an unread message',
  conclusionNativeAlert: 'Your specialist has sent you a conclusion',
  doctorStatusChangeNativeAlert_2: 'Your specialist has accepted your request',
  doctorStatusChangeNativeAlert_3: 'Your specialist has declined your request',
  doctorStatusChangeNativeAlert_4: 'Your specialist has ended your connection',
  doctorStatusChangeNativeAlert_5: 'Your specialist has completed your care',
  caseTakenNativeAlert: 'A specialist has taken your case',
  successPaymentNativeAlert: 'The payment was successful',
  doctorStatusChangeNativeAlert_2_5: 'Your connection with your specialist has changed',
  startVideoCallNativeAlert: 'Incoming video call',
  endVideoCallNativeAlert: 'The video call has ended',
  startAudioCallNativeAlert: 'Incoming audio call',
  endAudioCallNativeAlert: 'The audio call has ended',

  emailGreeting: 'Hello {username},',
  emailGoodBye: 'Kind regards,\nThe Vemora team',
  viewConsultationText: 'View consultation',
  joinVideoCallText: 'Join video call',
  appointmentReminderEmailText: 'This is a reminder of your appointment in Vemora with {other_name}: {apt_time}.',
  appointmentReminderEmailTextNoName: 'This is a reminder of your appointment in Vemora: {apt_time}.',
  appointmentReminderExplainerText:
    'A few minutes before the appointment, open the Vemora app on your phone or go to app.vemora.example on your computer.\nPlease check that your internet connection is good and that the camera and microphone are allowed.',

  medicalFormEmailSubject: 'Medical form from Vemora',
  mailTemplateHello: 'Hello,',
  mailTemplateText: 'This email contains a completed medical form.',
  downloadTheVemoraApp:
    'Download the <a href="vemora_link">Vemora</a> app. If you are a specialist, you need the <a href="vemoraMd_link">Vemora MD</a> app.',
  downloadVemoraForPatients:
    'Download <a href="vemora_link">Vemora</a>, the app for patients. Specialists use <a href="vemoraMd_link">Vemora MD</a>.',

  exportEmailSubject: 'Your data from Vemora',
  exportEmailText: 'The data you asked for is ready. You can now download it from Vemora:',
  exportErrorEmailText:
    'We are sorry, but we could not prepare the data you asked for.\nPlease request it again in Vemora. If it still does not work, contact us and we will help you.',

  verifyEmailSubject: 'Verify your email',
  verifyEmailHeading: 'Verify your email',
  verifyEmailText: 'Enter this code in Vemora to verify your email:',
  emailCodeSent: 'An email containing 6-digit verification code has been sent to ',
  enterEmailCode: 'Enter verification code',
  verify: 'Verify',
  verifyEmailInstruction:
    'If you didn’t receive a verification email, please confirm that you entered your email correctly and check your spam folder',
  verifyEmailLinkText: 'You can also verify your email with this link:',
  verifyEmailLinkLabel: 'Verify email',

  prescriptionEmailSubject: 'Prescription from Vemora',
  prescriptionEmailText: 'You have received a prescription through Vemora.',

  unreadMessagesEmailSubject: 'Unread messages in Vemora',
  unreadMessagesEmailLink: 'Read messages',
  unreadMessagesOneEmailText: 'You have an unread message in Vemora.',
  unreadMessagesManyEmailText: 'You have {count} unread messages in Vemora.',
  unreadMessagesOneEmailText2: 'Open the conversation to read it and reply.',
  unreadMessagesManyEmailText2: 'Open your conversations to read them and reply.',

  receiptEmailSubject: 'Your receipt from Vemora',
  receiptEmailText:
    'Thank you for your payment in Vemora. Here is the receipt for the consultation with your specialist:',
  receiptEmailNoDoctorText: 'Thank you for your payment in Vemora. Here is your receipt:',
  receiptEmailNameCol: 'Service',
  receiptEmailAmountCol: 'Amount',
  receiptEmailTotalLabel: 'Total',
  receiptEmailAnswerInfo: 'We will let you know as soon as your specialist replies.',
  receiptEmailRegistration1: 'Your Vemora account is registered with {userEmail}.',
  receiptEmailRegistration2: 'To read the reply, sign in to Vemora with {userEmail}.',

  refundText: 'Refund',
  refundEmailSubject: 'Your refund from Vemora',
  refundEmailText: 'We have refunded your payment in Vemora for the consultation with your specialist:',
  refundEmailNoDoctorText: 'We have refunded your payment in Vemora:',

  emailMfaSubject: 'Two-factor authentication',
  emailOnMfaText:
    'From now on, you will need a login code each time you sign in to Vemora.\nIf you did not turn this on yourself, please change your password and contact us.',
  emailOnMfaHeading: 'Two-factor authentication is on',
  emailOffMfaText:
    'You no longer need a login code when you sign in to Vemora.\nIf you did not turn this off yourself, please change your password and contact us.',
  emailOffMfaHeading: 'Two-factor authentication is off',

  emailRegistrationSubject: 'Welcome to Vemora',
  emailRegistrationText: 'Thank you for signing up for Vemora. We are happy to have you with us.',
  emailRegistrationInfo: 'Please keep this email. It tells you how to sign in to your account.',
  emailRegistrationNotAmazonAccountWithEmail:
    'You signed up through another service, such as Google, Facebook or Apple, with the email {user_email}.',
  emailRegistrationNotAmazonAccount: 'You signed up through another service, such as Google, Facebook or Apple.',
  emailRegistrationNotAmazonAdvice: 'Please use the same service each time you sign in to Vemora.',
  emailRegistrationAmazonAccount: 'You signed up with the email {user_email} and a password.',
  emailRegistrationAmazonAdvice: 'Please use them each time you sign in to Vemora.',
  emailRegistrationAdvice2: '',
  emailRegistrationButton: 'Get started',

  openVemoraToRead: 'Open Vemora to read it',
  vemoraNotifications: 'Vemora notifications',
  vemoraPass: 'Vemora Pass',
  vemoraPassReminders: 'Reminders',
  vemoraPassMessages: 'Messages in Vemora',
  vemoraPassChange: 'Vemora: %@',
  vemoraPassGoTo: 'Go to the app',
  vemoraPassClick: 'Tap here to open Vemora',
  vemoraNewMessage: 'New message',

  unsubText: "Don't want to receive these emails? ",
  unsubButtonText: 'Unsubscribe',

  relatedProfileEmailSubject: 'You are invited to join a family',
  relatedProfileEmailText:
    'A family member has invited you to join their family.\nYou keep your own account, and only you can edit it.',
  relatedProfileEmailBtn: 'Accept invitation',

  resetPasswordEmailSubject: 'Reset your Vemora password',
  resetPasswordEmailText: 'Enter this code in Vemora to set a new password:',
  resetPasswordSmsMessage: 'Your code to reset your password is {####}',
  smsUnreadMessages: 'You have unread messages in Vemora MD',
};
