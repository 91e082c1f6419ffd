// The reader's own thread.
import './with-resolvers';
import 'pdfjs-dist/legacy/build/pdf.worker.min.mjs';
