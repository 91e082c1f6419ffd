import { defineView, type SignInView } from '../views/define-view';
import { LoginViews } from '../views/login-views';
import type { LoginFormDefinition } from './login-form';
import type { LoginFormViewModel } from './login-form-view-model';

let ViewModel: typeof LoginFormViewModel;

/** Defines the view of a form that asks new patients questions. Its screen and view model are loaded lazily, because
 *  most people who sign in never see such a form. */
const formView = (
  type: LoginFormDefinition['type'],
  view: Pick<SignInView, 'id' | 'modelName'>,
): SignInView<LoginFormViewModel> =>
  defineView({
    ...view,
    screen: () => import('./LoginFormScreen.vue'),
    load: async () => {
      ViewModel = (await import('./login-form-view-model')).LoginFormViewModel;
    },
    createModel: (services) => new ViewModel(services, type),
  });

export const beforeLoginView = formView('beforeLogin', {
  id: LoginViews.beforeLoginForm,
  modelName: 'beforeLoginFormModel',
});

export const afterEssentialsView = formView('afterEssentials', {
  id: LoginViews.afterEssentialsForm,
  modelName: 'afterEssentialsFormModel',
});
