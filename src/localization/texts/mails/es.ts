/*
 * Gives the Spanish texts for the same mail and notification keys as English, which is imported
 * only as a type and so adds nothing at run time. Partial makes each key optional, and this table
 * uses that freedom: it has no smsUnreadMessages, so a lookup on this object alone yields
 * undefined. Once the table is laid over the English one, that key keeps its English text while
 * the Spanish entries replace the rest. Code should therefore read from the merged table rather
 * than from this object.
 */
import type en from './en.ts';

/**
 * Paired keys exist because a single template cannot fit both cases. For one unread message the
 * follow-up says "leerlo", for several "leerlos", so the first and second sentence must be chosen
 * from the same One or Many pair. The NoName and NoDoctor variants likewise reword the sentence
 * instead of leaving a hole: without {other_name}, the longer reminder would read "con :" before
 * the time. The tokens %@ and {####} follow a different pattern from the named placeholders, so
 * they must be kept character for character; a replacement that looks for a name in braces would
 * not match them.
 */
export default {
  newMessageNativeAlert: 'Tiene un mensaje nuevo',
  unreadMessageNativeAlert: 'Tiene un mensaje sin leer',
  conclusionNativeAlert: 'Su especialista le ha enviado el informe final',
  doctorStatusChangeNativeAlert_2: 'Su especialista ha aceptado su solicitud',
  doctorStatusChangeNativeAlert_3: 'Su especialista ha rechazado su solicitud',
  doctorStatusChangeNativeAlert_4: 'Su especialista ha finalizado el contacto con usted',
  doctorStatusChangeNativeAlert_5: 'Su especialista ha dado por finalizada su atención',
  caseTakenNativeAlert: 'Un especialista se ocupa de su caso',
  successPaymentNativeAlert: 'El pago se ha realizado correctamente',
  doctorStatusChangeNativeAlert_2_5: 'Hay un cambio en el contacto con su especialista',
  startVideoCallNativeAlert: 'Videollamada entrante',
  endVideoCallNativeAlert: 'La videollamada ha terminado',
  startAudioCallNativeAlert: 'Llamada de audio entrante',
  endAudioCallNativeAlert: 'La llamada de audio ha terminado',

  emailGreeting: 'Hola, {username}:',
  emailGoodBye: 'Un cordial saludo,\nEl equipo de Vemora',
  viewConsultationText: 'Ver la consulta',
  joinVideoCallText: 'Unirse a la videollamada',
  appointmentReminderEmailText: 'Le recordamos su cita en Vemora con {other_name}: {apt_time}.',
  appointmentReminderEmailTextNoName: 'Le recordamos su cita en Vemora: {apt_time}.',
  appointmentReminderExplainerText:
    'Unos minutos antes de la cita, abra la app Vemora en su teléfono o entre en app.vemora.example desde su ordenador.\nCompruebe que tiene buena conexión a internet y permita el uso de la cámara y el micrófono.',

  medicalFormEmailSubject: 'Formulario médico de Vemora',
  mailTemplateHello: 'Hola:',
  mailTemplateText: 'Este correo contiene un formulario médico completado.',
  downloadTheVemoraApp:
    'Descargue la app <a href="vemora_link">Vemora</a>. Si es especialista, necesita la app <a href="vemoraMd_link">Vemora MD</a>.',
  downloadVemoraForPatients:
    'Descargue <a href="vemora_link">Vemora</a>, la app para pacientes. Los especialistas usan <a href="vemoraMd_link">Vemora MD</a>.',

  exportEmailSubject: 'Sus datos de Vemora',
  exportEmailText: 'Los datos que solicitó están listos. Ya puede descargarlos de Vemora:',
  exportErrorEmailText:
    'Lo sentimos, no hemos podido preparar los datos que solicitó.\nVuelva a solicitarlos en Vemora, por favor. Si sigue sin funcionar, contacte con nosotros y le ayudaremos.',

  verifyEmailSubject: 'Verifique su correo electrónico',
  verifyEmailHeading: 'Verifique su correo electrónico',
  verifyEmailText: 'Escriba este código en Vemora para verificar su correo electrónico:',
  emailCodeSent: 'Hemos enviado un correo electrónico con un código de verificación de 6 dígitos a ',
  enterEmailCode: 'Escriba el código de verificación',
  verify: 'Verificar',
  verifyEmailInstruction:
    'Si no ha recibido el correo de verificación, compruebe que ha escrito bien su dirección y mire en la carpeta de spam',
  verifyEmailLinkText: 'También puede verificar su correo electrónico con este enlace:',
  verifyEmailLinkLabel: 'Verificar correo electrónico',

  prescriptionEmailSubject: 'Receta de Vemora',
  prescriptionEmailText: 'Ha recibido una receta a través de Vemora.',

  unreadMessagesEmailSubject: 'Mensajes sin leer en Vemora',
  unreadMessagesEmailLink: 'Leer los mensajes',
  unreadMessagesOneEmailText: 'Tiene un mensaje sin leer en Vemora.',
  unreadMessagesManyEmailText: 'Tiene {count} mensajes sin leer en Vemora.',
  unreadMessagesOneEmailText2: 'Abra la conversación para leerlo y responder.',
  unreadMessagesManyEmailText2: 'Abra sus conversaciones para leerlos y responder.',

  receiptEmailSubject: 'Su recibo de Vemora',
  receiptEmailText: 'Gracias por su pago en Vemora. Este es el recibo de la consulta con su especialista:',
  receiptEmailNoDoctorText: 'Gracias por su pago en Vemora. Este es su recibo:',
  receiptEmailNameCol: 'Servicio',
  receiptEmailAmountCol: 'Importe',
  receiptEmailTotalLabel: 'Total',
  receiptEmailAnswerInfo: 'Le avisaremos en cuanto su especialista responda.',
  receiptEmailRegistration1: 'Su cuenta de Vemora está registrada con {userEmail}.',
  receiptEmailRegistration2: 'Para leer la respuesta, inicie sesión en Vemora con {userEmail}.',

  refundText: 'Reembolso',
  refundEmailSubject: 'Su reembolso de Vemora',
  refundEmailText: 'Le hemos reembolsado el pago en Vemora de la consulta con su especialista:',
  refundEmailNoDoctorText: 'Le hemos reembolsado su pago en Vemora:',

  emailMfaSubject: 'Autenticación en dos pasos',
  emailOnMfaText:
    'A partir de ahora necesitará un código adicional cada vez que inicie sesión en Vemora.\nSi no ha sido usted, cambie su contraseña y contacte con nosotros.',
  emailOnMfaHeading: 'La autenticación en dos pasos está activada',
  emailOffMfaText:
    'Ya no necesita un código adicional para iniciar sesión en Vemora.\nSi no ha sido usted, cambie su contraseña y contacte con nosotros.',
  emailOffMfaHeading: 'La autenticación en dos pasos está desactivada',

  emailRegistrationSubject: 'Le damos la bienvenida a Vemora',
  emailRegistrationText: 'Gracias por registrarse en Vemora. Nos alegra contar con usted.',
  emailRegistrationInfo: 'Guarde este correo: aquí se explica cómo iniciar sesión en su cuenta.',
  emailRegistrationNotAmazonAccountWithEmail:
    'Se registró a través de otro servicio, como Google, Facebook o Apple, con el correo electrónico {user_email}.',
  emailRegistrationNotAmazonAccount: 'Se registró a través de otro servicio, como Google, Facebook o Apple.',
  emailRegistrationNotAmazonAdvice: 'Use siempre ese mismo servicio para iniciar sesión en Vemora.',
  emailRegistrationAmazonAccount: 'Se registró con el correo electrónico {user_email} y una contraseña.',
  emailRegistrationAmazonAdvice: 'Úselos siempre para iniciar sesión en Vemora.',
  emailRegistrationAdvice2: '',
  emailRegistrationButton: 'Empezar',

  openVemoraToRead: 'Abra Vemora para leerlo',
  vemoraNotifications: 'Notificaciones de Vemora',
  vemoraPass: 'Vemora Pass',
  vemoraPassReminders: 'Recordatorios',
  vemoraPassMessages: 'Mensajes en Vemora',
  vemoraPassChange: 'Vemora: %@',
  vemoraPassGoTo: 'Ir a la app',
  vemoraPassClick: 'Toque aquí para abrir Vemora',
  vemoraNewMessage: 'Mensaje nuevo',

  unsubText: '¿No quiere recibir estos correos? ',
  unsubButtonText: 'Darse de baja',

  relatedProfileEmailSubject: 'Invitación para unirse a una familia',
  relatedProfileEmailText:
    'Un familiar le invita a unirse a su familia.\nUsted conserva su propia cuenta y solo usted puede modificarla.',
  relatedProfileEmailBtn: 'Aceptar la invitación',

  resetPasswordEmailSubject: 'Restablezca su contraseña de Vemora',
  resetPasswordEmailText: 'Escriba este código en Vemora para elegir una nueva contraseña:',
  resetPasswordSmsMessage: 'Su código para restablecer la contraseña es {####}',
} satisfies Partial<typeof en>;
