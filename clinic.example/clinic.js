// Example script of a clinic's edition. It runs when the application starts, and can use all of its services, modules
// and names. If it replaces a function of the application, the whole application uses the new one.

const { Events, UIConfig } = VemoraPatientApp;

// HTML templates for screens, notices and cards. `data-bind="text: name"` and `{{ name }}` show the field `name` of the
// data that belongs to the template. A `<button>` looks like those of the application. Its name in CSS is `ion-button`.
// `joinVideoCallMixin` is the application's own name for the card of a video call, so this template replaces that card.
document.body.insertAdjacentHTML(
  'beforeend',
  `
  <template id="clinic-view">
    <p>Good to see you, <b data-bind="text: name"></b></p>
    <p><label>Pulse <input type="number" data-value-update="input" data-bind="value: pulse"></label></p>
    <p><button data-bind="click: save">Send to the clinic</button></p>
    <p role="status" data-bind="text: answer"></p>
  </template>

  <template id="clinic-news"><b>Rosenhof Clinic</b><br><span data-bind="text: from"></span> has written to you</template>

  <!-- The names of calls are the application's: an edition's template takes the place of its card. -->
  <template id="joinVideoCallMixin">
    <section class="clinic-card">
      <p>{{ otherName }} is ready for you</p>
      <button data-bind="click: onJoinCallClick">Enter the consulting room</button>
    </section>
  </template>

  <!-- For messages that the clinic's own systems send with this "messageTemplateId". -->
  <template id="clinic-directions">
    <p class="clinic-card">The way to us: <b data-bind="text: customD.building"></b></p>
  </template>`,
);

// Adds a tab in which patients send their pulse to the clinic.
function addTab() {
  const diary = Object.assign(new ObservableObject(), {
    name: '',
    pulse: '',
    answer: '',
    async load() {
      const { firstName, pulseRate } = await $ps.profile();
      diary.set('name', firstName);
      diary.set('pulse', pulseRate ?? '');
    },
    save() {
      // Checked before it is sent, because an empty value would delete the pulse in the patient's record.
      if (!(diary.pulse >= 30 && diary.pulse <= 350)) {
        diary.set('answer', 'Please enter your pulse, such as 68.');
        return;
      }
      $ps
        .updateProfile('pulseRate', diary.pulse)
        .done(() => diary.set('answer', 'Thank you'))
        .fail(({ reason }) => diary.set('answer', reason));
    },
  });
  $vs.register('clinic', '#tabstrip-clinic', {
    title: 'Rosenhof',
    viewTemplate: '#clinic-view',
    viewClass: 'clinic-diary',
    hasTabStrip: true,
  });
  $ms.register('clinic', {
    prepareDefaultView(done) {
      $vs.navigateToView('clinic', diary);
      void diary.load();
      done();
    },
  });
  const icon = 'M10 3h4v7h7v4h-7v7h-4v-7H3v-4h7z';
  const { tabs } = $ss.tabStrip;
  tabs.splice(0, 0, { id: 'clinic', label: 'Rosenhof', icon });
  // Removes the tab "contenthub", which this clinic doesn't use.
  tabs.splice(
    tabs.findIndex(({ id }) => id === 'contenthub'),
    1,
  );
}

// Shows a notice of the clinic's own when a new message arrives.
function replaceNotices() {
  const messages = $ms.getModuleByName('messages');
  messages.showNotification = ({ threadModels: [row] }) =>
    vemo.client.popupService.show('#clinic-news', { from: row.otherName });
}

// Changes conversations. Asks again before a payment, because patients can also pay at the clinic's desk. Hides the
// button for voice messages, and adds a button to prescriptions.
function changeConversations() {
  Events.Messages.threadViewRender.bind(({ viewModel }) => {
    const { acceptPayment } = viewModel;
    viewModel.acceptPayment = (press) => {
      const question = `Pay ${viewModel.thread.otherName} now? You can also pay at our desk.`;
      showConfirm(
        question,
        () => acceptPayment(press),
        () => {},
      );
    };
    viewModel.buttons.audioButton = false;
  });
  UIConfig.conclusionsUIConfig.prescriptionsUIConfig.prescriptionActions.push({
    text: 'Collect it at the clinic',
    onClick: (_event, _card, thread) => showMessage(`We will have it ready. ${thread.otherName} has been told.`),
  });
}

// Adds a button to the cards of appointments. `hidden` decides for which doctors it is left out.
function changeAppointments() {
  UIConfig.appointmentsUIConfig.aptCardActions.push({
    text: 'Ask for an interpreter',
    hidden: (_appointment, doctor) => doctor.name === 'Dr. Ivan Petrov',
    onClick: (_event, _card, thread) => showMessage(`${thread.otherName} will bring an interpreter.`),
  });
}

// Hides the price on doctors' pages, and says there where to find it.
function changeDoctorPage() {
  Events.Profile.afterUpdateDoctorView.bind(({ viewModel }) => {
    Object.assign(viewModel, {
      hidePrice: true,
      aboutDoctorVisible: true,
      about: 'Opening hours and prices: rosenhof.example',
    });
  });
}

// Shows a message instead of the screens for weight and vouchers, because this clinic uses neither.
function changeRows() {
  $ms.getModuleByName('vitals').onWeightTapped = () => showMessage('We weigh you at each visit.');
  $ms.getModuleByName('profile').onVoucherTapped = () => showMessage('Ask for vouchers at our desk.');
}

// Shows a message when a patient marks a condition as over.
function followConditions() {
  vemo.condition.conditionModule.onEntityCompleted = ({ name }) => showMessage(`Good that ${name} is over!`);
}

// Takes the initials from the last name only, and refuses "Unknown" as a last name.
function changeProfile() {
  vemo.profile.getInitialsFromName = (_first, last = '') => last.slice(0, 2);
  Events.Profile.afterValidateNames.bind((names) => {
    if (names.lastName === 'Unknown') names.isValid = false;
  });
}

VemoraPatientApp.registerUICustomization(() => {
  addTab();
  replaceNotices();
  changeConversations();
  changeAppointments();
  changeDoctorPage();
  changeProfile();
  changeRows();
  followConditions();
});
