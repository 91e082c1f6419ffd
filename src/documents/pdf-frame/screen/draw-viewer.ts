/*
 * Mounts the `PdfScreen` component for a given viewer into the element that `CONTAINER` selects.
 */
import { createApp } from 'vue';
import type { PdfDocumentViewer } from '../viewers/pdf-document-viewer';
import PdfScreen from './PdfScreen.vue';

/** The page's markup holds the place. */
export const CONTAINER = '#pdf-viewer';

export function drawViewer(vm: PdfDocumentViewer): void {
  createApp(PdfScreen, { vm }).mount(CONTAINER);
}
