// The script of a clinic's edition, as an example for the next one. It runs at the application's start, when all services,
// modules and names are there. Functions that it puts in place of others count for the whole application.

const { Events, UIConfig } = VemoraPatientApp;

// A template's id says what it is for. "data-bind" and "{{ }}" find the names of the record that is shown. A "button" is drawn
// as the application's own are: style sheets know it as "ion-button".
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

// A tab of its own, with what the clinic wants to know.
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
      // An empty value would take the last one out of the record.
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
  // It has no use for this one.
  tabs.splice(
    tabs.findIndex(({ id }) => id === 'contenthub'),
    1,
  );
}

// News of messages look like the clinic's.
function replaceNotices() {
  const messages = $ms.getModuleByName('messages');
  messages.showNotification = ({ threadModels: [row] }) =>
    vemo.client.popupService.show('#clinic-news', { from: row.otherName });
}

// The clinic's patients pay at its desk if they like.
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

// A button on the cards of appointments, not with each doctor.
function changeAppointments() {
  UIConfig.appointmentsUIConfig.aptCardActions.push({
    text: 'Ask for an interpreter',
    hidden: (_appointment, doctor) => doctor.name === 'Dr. Ivan Petrov',
    onClick: (_event, _card, thread) => showMessage(`${thread.otherName} will bring an interpreter.`),
  });
}

// Prices are on the clinic's own site.
function changeDoctorPage() {
  Events.Profile.afterUpdateDoctorView.bind(({ viewModel }) => {
    Object.assign(viewModel, {
      hidePrice: true,
      aboutDoctorVisible: true,
      about: 'Opening hours and prices: rosenhof.example',
    });
  });
}

// The clinic weighs its patients itself, and has no vouchers.
function changeRows() {
  $ms.getModuleByName('vitals').onWeightTapped = () => showMessage('We weigh you at each visit.');
  $ms.getModuleByName('profile').onVoucherTapped = () => showMessage('Ask for vouchers at our desk.');
}

// What has healed is worth a word.
function followConditions() {
  vemo.condition.conditionModule.onEntityCompleted = ({ name }) => showMessage(`Good that ${name} is over!`);
}

// In this clinic people are known by their last name.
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
