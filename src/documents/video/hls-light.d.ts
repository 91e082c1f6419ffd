/** Types of the light build, which has none of its own. That build lacks subtitles and protected streams. */
declare module 'hls.js/light' {
  export { default } from 'hls.js';
}
