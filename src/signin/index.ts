import { createApp } from 'vue';
import SignInFrame from './SignInFrame.vue';

export function startSignIn(element: Element): void {
  createApp(SignInFrame).mount(element);
}
