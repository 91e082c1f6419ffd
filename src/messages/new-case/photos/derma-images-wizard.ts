import { config } from '../../../config';
import type { ImageRecord } from '../../../documents';
import type { ViewEntry } from '../../../shell/navigation/view-service';
import type { RestServices } from '../../../shell/requests/rest-service';
import type { Services } from '../../../shell/services';
import { StepWizard } from '../../../shell/steps/step-wizard';
import type { WizardContext, WizardStep } from '../../../shell/steps/wizard-step';
import { photoViews } from '../views';
import { type PhotoType, SelectPhotoViewModel } from './select-photo-view-model';
import { UsePhotoViewModel } from './use-photo-view-model';

interface PhotoContext extends WizardContext {
  /** Uploads, one for each kind of photo. */
  savingPromises?: Partial<Record<PhotoType, Promise<ImageRecord[]>>>;
  /** True if the device shows no preview of a photo. The steps then include a preview. */
  showUseImage?: boolean;
  skip?: boolean;
  /** Access to the records of the family member who was shown when these steps began. */
  server?: RestServices;
  /** Photo that was taken last. */
  photo?: File;
}

/** Steps in which the patient takes two photos of the skin. The photos are uploaded while the patient continues. */
export class DermaImagesWizard extends StepWizard<PhotoContext> {
  constructor(private readonly all: Services) {
    super(all);
    this.steps = [
      ...this.#stepsOf('closeImage', photoViews.selectCloseImage, photoViews.useCloseImage),
      ...this.#stepsOf('overviewImage', photoViews.selectOverviewImage, photoViews.useOverviewImage),
    ];
  }

  override start(context: PhotoContext): void {
    const { nativeShell, server } = this.all;
    const showUseImage = nativeShell.device.system === 'android' || config.isDesktopApp;
    Object.assign(context, { name: 'DermaImagesWizard', savingPromises: {}, server, skip: false, showUseImage });
    super.start(context);
  }

  protected override _done({ savingPromises = {} }: PhotoContext): void {
    this.trigger('done', { result: { imagePromises: Object.values(savingPromises) } });
  }

  #stepsOf(type: PhotoType, choice: ViewEntry, preview: ViewEntry): WizardStep<PhotoContext>[] {
    return [
      {
        id: String(choice.viewId),
        view: choice,
        create: (context) => (context.skip ? undefined : this.#choose(type, context)),
      },
      {
        id: String(preview.viewId),
        view: preview,
        create: (context) => (context.skip || !context.showUseImage ? undefined : this.#look(type, choice, context)),
      },
    ];
  }

  #choose(type: PhotoType, context: PhotoContext): SelectPhotoViewModel {
    const step = new SelectPhotoViewModel(type, this.all);
    step.bind('photoReady', ({ photo }) => {
      if (!context.showUseImage) this.#save(type, photo, context);
      // The patient may have skipped the photos earlier, and then come back to take one. `skip: false` replaces the
      // earlier `skip: true` in the data of the wizard.
      step.trigger('done', { result: { photo, skip: false } });
    });
    return step;
  }

  #look(type: PhotoType, choice: ViewEntry, context: PhotoContext): UsePhotoViewModel {
    const { navigation, viewService } = this.all;
    const photo = context.photo!;
    const step = new UsePhotoViewModel(photo, this.all);
    step.bind('cancel', () => {
      navigation.goBack(1);
      void (viewService.getViewModel(choice) as SelectPhotoViewModel | undefined)?.takePhoto();
    });
    step.bind('useImage', () => {
      this.#save(type, photo, context);
      step.trigger('done', {});
    });
    return step;
  }

  /** Starts the upload of a photo, but doesn't wait for it. If the upload fails, `PatientNewMessageViewModel` removes
   *  the photo's placeholder. */
  #save(type: PhotoType, photo: File, context: PhotoContext): void {
    const saving = this.all.imageService.saveNewImages({ files: [photo], hideLoading: true, server: context.server });
    saving.catch(() => {});
    context.savingPromises = { ...context.savingPromises, [type]: saving };
  }
}
