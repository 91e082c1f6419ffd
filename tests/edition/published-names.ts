/** What documents promise to scripts of editions, by the object that has it. */
export const publishedNames: Record<string, string> = {
  globalThis:
    '$ms $ss $vs $ws $ps $hk $cs $as $utils $dh $local $loadingTool $ordavioHelper vemoraThread newMessageEditShare',
  vemo: 'navigate navigateWithReplace replace goBack goBackToFirst guardSlowPromise delayHandler server core client',
  $vs: 'register registerPersistent registerViews navigateToView getViewModel bindView tryNavigateToView showLoading closeView',
  '$ms.serviceHooks': 'isAppRunning isAppInitialized postponedNotifications preloadedEntities processNotification',
  'vemo.core': 'entityModuleBase entityDateManager BaseItemViewModel serviceBuilder',
  'vemo.core.entityModuleBase.fn': `init initData initialize refresh showEntity setCurrentEntity navigateToEntity
    navigateToChildEntity prepareChildEntity editListEntity deleteListEntity editListChildEntity deleteListChildEntity
    openEntityMenu setFilter filterKeyDown showHideCompleted showOfflineMode setNewDateUpdated updateChildEntities
    prepareAddButtons prepareChildEntityAddButtons prepareActiveEntity prepareOldEntity prepareOldEntitiesFilter
    initializeWidgets initializeSpecificWidgets addNewEntity createEntity recreateEntity recreateChildEntity
    onEntityDeleting onEntityDeleteFailed onEntityDeleted onEntityCompleted onChildEntitySpecial onChildEntityCompleted
    onChildEntityDeleted onChildEntityPurged onLoadMoreAfterDelete onLoadMoreOldEntities onLoadNewEntities
    onLoadCachedEntities onEntityGroupHide markEntityAsComplete markEntityAsCompleteFinal addEntityToCollection`,
  'vemo.condition.conditionModule': `changeEntitySeverity1 changeEntitySeverity5 openConditionMenu openSymptomMenu
    resetListViewScroller onEntityGroupHide onLoadMoreAfterDelete onLoadMoreOldEntities onLoadCachedEntities
    onItemTypeSelected runCheck checkThroughAI cancelCreate cancelDetails closeAddItemView warnForMatchingItem
    navigateToDefaultView onNavigateBack setCurrentEntity addEntityToCollection symptomEditor editListEntity
    deleteListEntity showEntity setFilter filterKeyDown showHideCompleted creatorService.changeSymptomSeverity`,
  'vemo.treatment.treatmentModule':
    'openTreatmentMenu onSelectTreatmentName treatmentEditor.openTreatment updateTreatment',
  'vemo.vitals': `consts vitalsModule validatorBase detailsBaseViewModel addBaseViewModel bodyTemperatureDetailsViewModel
    pulseRateDetailsViewModel respiratoryRateDetailsViewModel bloodPressureDetailsViewModel bloodGlucoseDetailsViewModel
    weightDetailsViewModel bodyMassIndexDetailsViewModel bodyTemperatureAddViewModel pulseRateAddViewModel
    respiratoryRateAddViewModel bloodPressureAddViewModel bloodGlucoseAddViewModel weightAddViewModel`,
  'vemo.reports': 'reportViews reportingService reportsModule.navigateToReport',
  'vemo.profile': `editViewModel specific profileViews profileBindingService getInitialsFromName validateNames
    profileEditRequested profileEditDone addAllergyRequested allergySuggestionSelected`,
  'profileBindingService.homeViewModel': `firstName lastName weight weightUnit height birthYear birthDate sex genders
    familyMembers allergies noAllergiesText noDataText patientPhoneVal getWeightFormated getBloodTypeFormated`,
  '$ms.getModuleByName("profile")': `onVitalsTapped onLabResultsTapped onImagesTapped onHistoryTapped onFamilyTapped
    onVoucherTapped onSettingsTapped onAddFamilyMemberTapped onOpenNotificationSettings onOpenTwoFactorAuthSettings
    profileViewLoaded checkShouldPreloadView resetAllergyScroller closeChildView doctorsBindingService subscriptionViewModel.render
    prescriptionsViewModel.load`,
  '$ms.getModuleByName("vitals")': `onWeightTapped onHeightTapped render refresh getParentViewModel
    loadAsyncFeaturesConfig navigateToVitalDetailsView onGoToEditProfile viewModels.weightDetailsViewModel.rebind`,
  '$ms.getModuleByName("messages")': `events.bind factory navigateToDefaultView onPrepareResumeApp onResumeAppOffline
    showNotification displayUnreadMessages sendCurrentMessage resumeVideoCall messageController.messageService.getOurDoctors`,
  '$ms.getModuleByName("messages").messageController': `showLoadingThreads factory.createThreadViewModel module
    factory.createMessagesViewModel factory.createNewMessageViewModel factory.createSelectOtherRecipientViewModel
    factory.createSelectPatientViewModel factory.createMessageService factory.createNewMessageWizard
    factory.getNewMessageViews newMessageWizard.start bindSearchEvents`,
  '$ms.getModuleByName("reminders")': `getActiveTreatments isEmptyView completeTodo updateRemindersCount reminderService.start
    reminderService.recurrenceCalculator.calculate
    reminderService.calculateTodos reminderService.updateMainView reminderService.todos reminderService.treatments`,
  '$ms.getModuleByName("calendars")': `ordavioSearch onSkipSearchForm registerViews registered homeFormsPromise
    currentViewModel showSearchForm openBookingUrl setPendingRefresh sendFormData navigateAfterForm`,
  '$ms.getModuleByName("appointments")': 'currentViewModel setPendingRefresh',
  '$ms.getModuleByName("third-party-video")': `joinRoom minimizeCall maximizeCall onLeave destroyCallFrame
    onPatientJoined onParticipantJoined joinCustomCall`,
  'vemo.client': 'doctorService.getDoctors protocolService.addProtocol pdfService popupService windowService',
  'vemo.client.protocolService': 'showTermsAndConditions createPrivacyViewModel',
};

/** Of the open conversation, and of its cards. */
export const conversationNames: Record<string, string> = {
  '$ms.getModuleByName("messages").getThreadViewModel()': `threadHeaderVisible onAcceptReferral onScroll
    checkForAssistant assistantRunning showAssistant prepareAssistantMessage startAssistant skipAssistant
    getCallMissedText getCallJoinedText getAudioCallMissedText getAudioCallJoinedText onSend sendThreadMessage`,
  '$ms.getModuleByName("messages").getThreadViewModel().assistantService': 'render start skip prepareAssistantMessage',
  '$ms.getModuleByName("messages").getThreadViewModel().threadMessages[0]': 'msgSingle msgFirst msgMiddle msgLast',
  '$ms.getModuleByName("messages").messageController.messagesViewModel.threadModels[0]':
    'lastMessageText lastMessageDate showUnreadMark messageDateFormatted',
};

/** An expression for the page: which of the names are missing there. */
export const missingOf = (names: Record<string, string>): string => `
  Object.entries(${JSON.stringify(names)}).flatMap(([owner, list]) =>
    list.split(/\\s+/).filter((path) => {
      try {
        const steps = path.split('.');
        const last = steps.pop();
        return !(last in steps.reduce((object, step) => object[step], eval(owner)));
      } catch {
        return true;
      }
    }).map((path) => owner + '.' + path),
  )`;
