/** The alert and the question of the phone's own system. */
export interface NativeDialogs {
  alert(message: string, onClose: () => void, title: string, button: string): void;
  /** Answers the number of the pressed button, from 1; another one when it was dismissed. */
  confirm(message: string, onAnswer: (button: number) => void, title: string, labels: string[]): void;
}
