/** Names that documents promise to scripts of editions, by the object that has them. Functions are written as calls. */
export const publishedNames: Record<string, string> = {
  globalThis: `$ms $ss $vs $ws $ps $hk $cs $as $utils $dh $local $loadingTool $ordavioHelper
    vemoraThread newMessageEditShare()`,
  vemo: `server core client delayHandler() guardSlowPromise(done) navigate('#tabstrip-profile')
    navigateWithReplace('#tabstrip-profile') replace('#tabstrip-profile') goBack(1) goBackToFirst()`,
  $vs: `register('own','#own',{viewTemplate:'#view-template',viewClass:'own'}) registerPersistent('kept','#kept')
    registerViews([{viewId:'listed',elementId:'#listed'}]) bindView('own',model) navigateToView('own',model)
    getViewModel('own').isInitialized() tryNavigateToView('own') showLoading('own',done) closeView('own')`,
  '$ms.serviceHooks':
    'isAppRunning isAppInitialized postponedNotifications preloadedEntities processNotification({type:"none"})',
  'vemo.core': 'entityModuleBase entityDateManager BaseItemViewModel serviceBuilder',
  'vemo.core.serviceBuilder': 'setServiceSecuriy("note","GET")',
  'new(vemo.core.entityModuleBase.extend({entityName:"condition",childEntityName:"symptom"}))': `initData() refresh()
    showEntity(condition) setCurrentEntity(condition) navigateToChildEntity({dataItem:symptom}) prepareChildEntity(symptom,true)
    setFilter({value:'cold'}) filterKeyDown({key:'Enter'},{value:''}) showHideCompleted() showOfflineMode()
    setNewDateUpdated(condition) updateChildEntities() prepareAddButtons([],'symptom','Symptom') prepareChildEntityAddButtons()
    prepareActiveEntity(condition) prepareOldEntity(condition) prepareOldEntitiesFilter(text) initializeWidgets()
    initializeSpecificWidgets() addNewEntity() createEntity() recreateEntity() onEntityDeleting(condition)
    onEntityDeleteFailed() onEntityDeleted(condition) onEntityCompleted(condition) onChildEntitySpecial(symptom)
    onChildEntityCompleted(symptom) onChildEntityDeleted(symptom) onChildEntityPurged(symptom) onLoadMoreAfterDelete()
    onLoadMoreOldEntities([]) onLoadNewEntities([],true) onLoadCachedEntities(true) onEntityGroupHide()
    addEntityToCollection(condition) openEntityMenu(condition,'Condition') navigateToEntity({dataItem:condition})`,
  'vemo.condition.conditionModule': `showEntity(condition) setCurrentEntity(condition) setNewDateUpdated(condition)
    showMoreOldEntities(press,nothing) navigateToEntity({dataItem:condition}) changeEntitySeverity1() changeEntitySeverity5() openConditionMenu(press)
    onItemTypeSelected({index:2}) runCheck(press) showHideCompleted() prepareOldEntitiesFilter(text)
    navigateToChildEntity({dataItem:symptom}) openSymptomMenu(press) symptomEditor.openSymptom(symptom)
    resetListViewScroller('condition') warnForMatchingItem('symptom') onNavigateBack({}) setFilter({value:''})
    filterKeyDown({key:'Enter'},{value:''}) onEntityGroupHide() onLoadMoreAfterDelete() onLoadMoreOldEntities([])
    onLoadCachedEntities(true) addEntityToCollection(condition) cancelDetails() closeAddItemView() cancelCreate()
    navigateToDefaultView([],nothing) editListEntity() deleteListEntity() checkThroughAI()
    creatorService.changeSymptomSeverity(3)`,
  'vemo.treatment.treatmentModule': `showEntity(treatment) setCurrentEntity(treatment) showEntity()
    setNewDateUpdated(treatment) showHideCompleted() openTreatmentMenu(press) treatmentEditor.openTreatment(treatment.items[0])
    openTreatmentMenu(press) onSelectTreatmentName() updateTreatment({})`,
  'vemo.vitals': `consts vitalsModule validatorBase detailsBaseViewModel addBaseViewModel bodyTemperatureDetailsViewModel
    pulseRateDetailsViewModel respiratoryRateDetailsViewModel bloodPressureDetailsViewModel bloodGlucoseDetailsViewModel
    weightDetailsViewModel bodyMassIndexDetailsViewModel bodyTemperatureAddViewModel pulseRateAddViewModel
    respiratoryRateAddViewModel bloodPressureAddViewModel bloodGlucoseAddViewModel weightAddViewModel`,
  weightDetails: `setConfig({}) rebind() onPeriodSelected(1) selectImperial(press) selectMetric(press)
    changeWeightUnit(press,1)`,
  weightForm: 'selectMetric(record) selectLb(press) selectKg(press) changeWeightUnit(press,1)',
  'vemo.reports': `reportViews reportingService reportsModule.navigateToReport('own-report',model)`,
  'vemo.profile': `specific profileViews profileBindingService getInitialsFromName('Ann','Lee') validateNames('Ann','Lee')
    profileEditRequested profileEditDone addAllergyRequested allergySuggestionSelected`,
  'profileBindingService.homeViewModel': `firstName lastName weight weightUnit height birthYear birthDate sex genders
    familyMembers allergies region state sexAtBirth patientTimezone insurance
    insuranceVisible noAllergiesText noDataText patientPhoneVal getWeightFormated() getBloodTypeFormated()`,
  'profileBindingService.editViewModel': `init(record) defaultCountryCode patientPhone.phoneNumber selectedBirthYear
    selectedBirthDate insurances allInsurers selectedInsurer insurerCode region regions state states sexAtBirth
    sexAtBirthOptions allTimezones address address2 city zipCode coreAddressFieldsVisible regionsVisible regionsEnabled
    statesVisible statesEnabled sexAtBirthVisible timezoneVisible insurersEnabled insurersLoaded multipleInsurersLoaded
    initPatientPhone(record.patientPhone) preparedPhone(record.patientPhone) getInsuranceId('Linden') onAddInsuranceTapped()
    onDeleteInsuranceTapped(press) onDeleteAllergy(press) setCoreAddressFieldsVisible(record) getPropertyValuePairs()
    hasProfileChanges() rebind(record) onBeforeUnload({}) onBeforeSectionChange({}) onBeforeLogout({}) replaceBackView()`,
  '$ms.getModuleByName("profile")': `profileViewLoaded resetAllergyScroller() onVitalsTapped() onLabResultsTapped()
    onImagesTapped() onHistoryTapped() onFamilyTapped() onVoucherTapped() onSettingsTapped() onAddFamilyMemberTapped()
    onOpenNotificationSettings() onOpenTwoFactorAuthSettings() checkShouldPreloadView() closeChildView()
    doctorsBindingService subscriptionViewModel.render() prescriptionsViewModel.load()`,
  '$ms.getModuleByName("vitals")': `loadAsyncFeaturesConfig() render() refresh() getParentViewModel('#add-weight')
    navigateToVitalDetailsView(weightDetails) onWeightTapped() onHeightTapped(press) onGoToEditProfile(press)
    viewModels.weightDetailsViewModel`,
  '$ms.getModuleByName("messages")': `events.bind('unreadMessages',nothing) factory onPrepareResumeApp() onResumeAppOffline()
    checkForNewMessages() displayUnreadMessages(1) sendCurrentMessage() resumeVideoCall()
    showNotification({threadModels:messages.messageController.messagesViewModel.threadModels})
    navigateToDefaultView(nothing)`,
  '$ms.getModuleByName("messages").messageController': `module paymentService updateSettings({showBotOnMessages:true})
    showLoadingThreads(false) bindSearchEvents(model) factory.getNewMessageViews() factory.createThreadViewModel()
    factory.createMessagesViewModel() factory.createNewMessageViewModel() factory.createSelectOtherRecipientViewModel()
    factory.createSelectPatientViewModel() factory.createMessageService() factory.createNewMessageWizard()
    newMessageWizard.start()`,
  '$ms.getModuleByName("messages").messageController.messageService': `events eventNames.threadsChanged getOurDoctors()
    prepareDbThread(share) threadService.prepareDbThread(share) threadService.prepareEmptyThread(share)
    threadService.getUnreadMessagesCount([{unreadMessages:1}])`,
  '$ms.getModuleByName("messages").messageController.factory.createMessagesViewModel()': `isIsolatedMode
    refreshIsolationState() setSettings({showBotOnMessages:true}) onThreadAvatarClick(press)`,
  '$ms.getModuleByName("messages").messageController.factory.createNewMessageViewModel()':
    'showShareDetails onInformation() onClose()',
  '$ms.getModuleByName("reminders")': `getActiveTreatments() isEmptyView() updateRemindersCount()
    completeTodo(treatment._id,treatment.items[0]._id,[]) reminderService.start() reminderService.calculateTodos()
    reminderService.recurrenceCalculator.calculate([new(Date)()]) reminderService.updateMainView() reminderService.todos
    reminderService.treatments`,
  '$ms.getModuleByName("calendars")': `registered homeFormsPromise currentViewModel registerViews() setPendingRefresh()
    ordavioSearch() showSearchForm() openBookingUrl('') sendFormData({id:'f1'},{formName:'Search'},{formAnswers:[]}) navigateAfterForm() onSkipSearchForm()`,
  '$ms.getModuleByName("appointments")': 'currentViewModel setPendingRefresh()',
  '$ms.getModuleByName("third-party-video")': `joinRoom({roomUrl:'https://rooms.example/1'},record,'call')
    joinCustomCall({callId:'call',customMessageData:{videoRoom:{url:'https://rooms.example/1'}}},record) minimizeCall()
    maximizeCall() onPatientJoined({},'share',{participantCount:1}) onParticipantJoined({},'share',{participantCount:2})
    onLeave() destroyCallFrame()`,
  chat: `questionBubble('Well?',0) userBubbleWaiting('Yes') showUndo() showCondition(condition)
    addSymptomCard({name:'Cold',text:'Since_Monday'}) addLabTestCard(result).querySelector('li').textContent
    addPanelCard({panel:result.name,outOfRange:[result]}).querySelector('li').textContent
    showResultCard().querySelector('button').click() showAssistantComplete().querySelector('button').click()
    isLastMessageAQuestion() scrollToBottom() scrollToLastMessage() removeSignatureArea()`,
  'vemo.client': 'doctorService.getDoctors() pdfService popupService windowService protocolService.addProtocol()',
  'vemo.client.protocolService': `currentViewId getAllProtocols() showTermsAndConditions({name:'App'})
    createPrivacyViewModel({name:'App'},{close(){}},nothing).onDone()`,
};

/** Names on the open conversation and its cards. */
export const conversationNames: Record<string, string> = {
  '$ms.getModuleByName("messages").getThreadViewModel()': `threadHeaderVisible() onAcceptReferral({data:card}) onScroll()
    messagesLoaderVisible smallMessagesLoaderVisible messageWaitingVisible patientInitialsVisible raisedEvents.openImage
    onBeforeResize() onAfterResize() checkForAssistant() assistantRunning showAssistant prepareAssistantMessage(card)
    startAssistant() skipAssistant(press) getCallMissedText(card) getCallJoinedText(card) getAudioCallMissedText(card)
    getAudioCallJoinedText(card) onSend({}) sendThreadMessage({messageText:'Hello'})`,
  '$ms.getModuleByName("messages").getThreadViewModel().assistantService':
    'render() start() skip(message) prepareAssistantMessage(card) assistantMessage',
  '$ms.getModuleByName("messages").getThreadViewModel().videoCallReceiver':
    'checkSkipMessage(message) onBeforeMessagesAppended([message]) prepareCallMessage(card)',
  '$ms.getModuleByName("messages").getThreadViewModel().paymentService': `checkPendingPayment(thread)
    checkPaymentUpdates([card],[message]) preparePaymentMessage(card,thread) preparePriceDetails({price:12.5,currency:'EUR'})
    preparePaymentWindow('demopay') openWin('https://bank.example') cancelPayment() startPayment('none',{})
    navigateToPaymentScreen(thread,{price:12.5,currency:'EUR'},'none')`,
  '$ms.getModuleByName("messages").getThreadViewModel().prepaymentService': `setDoctor(thread.otherParticipant)
    getPrepaymentInfo() getRequiredPrepayment() isPrepaymentMessage(card) prepareMessage(card) prepareThreadView(view)
    startDoctorPrepayment({provider:'none',params:{}}) extendPrepayment(view) cancelPrepayment(view)`,
  '$ms.getModuleByName("messages").getThreadViewModel().subscriptionService':
    'prepareThreadView(view) preparePaymentMessage(thread,card) subscrCreditPrepayment(thread.otherParticipant)',
  '$ms.getModuleByName("messages").getThreadViewModel().threadMessages[0]': 'msgSingle msgFirst msgMiddle msgLast',
  '$ms.getModuleByName("messages").messageController.messagesViewModel.threadModels[0]':
    'lastMessageText lastMessageDate showUnreadMark messageDateFormatted()',
};

/** Code that defines the arguments of these calls. */
const given = `
  const until = async (read) => {
    while (!read()) await new Promise((resolve) => setTimeout(resolve, 20));
    return read();
  };
  const nothing = () => {};
  const done = Promise.resolve();
  const press = { data: {}, currentTarget: document.body, preventDefault: nothing };
  const text = { $regex: 'cold', $options: 'i' };
  const model = new ObservableObject();
  const messages = $ms.getModuleByName('messages');
  const [condition] = vemo.condition.conditionModule.entities;
  const [symptom] = condition.symptoms;
  const treatment = vemo.treatment.treatmentModule.entities.find(({ items }) => items.length);
  vemo.condition.conditionModule.currentEntityOptions = { dataItem: condition };
  const record = await $ps.profile();
  const result = { name: { en: 'Ferritin' }, resultText: { en: 'Low' } };
  const vitals = $ms.getModuleByName('vitals');
  await vitals.openDetails('weight');
  const weightDetails = await until(() => vitals.currentViewModel);
  weightDetails.onAddVitalTapped();
  const weightForm = await until(() => vitals.currentViewModel !== weightDetails && vitals.currentViewModel);
  messages.navigateToBot();
  const chat = await until(() => $vs.getCurrentViewModel().domService);
  await profileBindingService.onEditProfile();
  const [{ originalShare: share }] = await messages.messageController.messageService.getAllThreads();
  const view = messages.getThreadViewModel();
  const thread = view?.thread;
  const card = view?.threadMessages[0];
  const message = card?.originalMessage;
`;

/** Returns code for the page that makes each call once. It resolves with the names that are missing or fail. */
export function failuresOf(names: Record<string, string>): string {
  // A list is split at every blank and line break, so an entry must not contain a space:
  // `text:'Since_Monday'` written with one would become two broken pieces of code. Owners are not
  // split. The entries keep the order of the record and run in one page, so an earlier call leaves
  // its effects to the later ones. The owner's expression is evaluated anew for each entry, so an
  // owner that begins with `new` gives every entry a fresh object.
  const entries = Object.entries(names).flatMap(([owner, list]) =>
    list.split(/\s+/).map((entry) => {
      // Owner `vemo` and entry `goBack(1)` become `(vemo).goBack(1)`, which is both the code to
      // run and the label in the list of failures. The brackets matter for owners that begin with
      // `new`: without them, `new(...).initData()` would use `initData` as the constructor instead
      // of calling it on the new object. Names of `globalThis` must be properties of the global
      // object, because they are read through it.
      const steps = `${owner === 'globalThis' ? owner : `(${owner})`}.${entry}`;
      // Splits off the last name, so that `in` can tell a missing property from one that exists
      // but is undefined. For `patientPhone.phoneNumber` it looks for `phoneNumber` in the owner's
      // `patientPhone`. Only entries that do not end with a bracket use this; in a call the last
      // dot may lie within an argument, as in `treatment._id`. If such an entry has a call before
      // its last dot, as `addLabTestCard(result).querySelector('li').textContent` does, that call
      // runs for the type check and again for this one.
      const place = steps.lastIndexOf('.');
      // A closing bracket at the end marks a call. `Promise.resolve` treats plain results and
      // promises alike, and a rejection reaches `fail` even if the loop has already gone on.
      // Without that bracket the entry is a property: a function found there counts as a failure,
      // because functions must be listed as calls. Classes are exempt, recognised by their source
      // text, which begins with `class`. A property whose value is undefined passes as long as its
      // object has it.
      return entry.endsWith(')')
        ? [steps, `Promise.resolve(${steps}).catch(fail)`]
        : [
            steps,
            `if (typeof ${steps} === 'function' && !/^class/.test(${steps})) fail('is never called');
             if (!('${steps.slice(place + 1)}' in ${steps.slice(0, place)})) fail('missing');`,
          ];
    }),
  );
  // The text is one expression, an async function that calls itself, so evaluating it gives a
  // promise of the failures. `given` and the loop share its scope, and a direct `eval` sees that
  // scope, so entries can use `condition`, `press` or `fail`. `JSON.stringify` escapes the quotes
  // and line breaks of the entries. A call that has not settled after 50 ms no longer holds up the
  // next, but a step through the history does until `popstate` arrives. The last second collects
  // rejections that come late.
  return `(async () => {
    ${given}
    // A browser that is sent back and forward at once stops all that the page is loading.
    let isOnItsWay = false;
    for (const name of ['go', 'goOver']) {
      const step = vemo.app.history[name];
      vemo.app.history[name] = (count) => {
        isOnItsWay = true;
        step(count);
      };
    }
    addEventListener('popstate', () => {
      isOnItsWay = false;
    });
    const failures = [];
    for (const [name, call] of ${JSON.stringify(entries)}) {
      const fail = (error) => failures.push(name + ': ' + error);
      try {
        // One after the other, as far as they end by themselves: some lead elsewhere.
        await Promise.race([eval(call), new Promise((resolve) => setTimeout(resolve, 50))]);
        await until(() => !isOnItsWay);
      } catch (error) {
        fail(error);
      }
    }
    await new Promise((resolve) => setTimeout(resolve, 1000));
    return failures;
  })()`;
}
