// Worker that runs the PDF reader in a thread of its own.
import './older-browsers';
import 'pdfjs-dist/legacy/build/pdf.worker.min.mjs';
