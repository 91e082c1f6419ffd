import { onUnmounted, type Ref, ref } from 'vue';

/** Returns a ref that is true while the page matches a media query. It is updated as long as the component is
 *  mounted. */
export function useMedia(media: MediaQueryList): Readonly<Ref<boolean>> {
  const fits = ref(media.matches);
  const onChange = () => {
    fits.value = media.matches;
  };
  media.addEventListener('change', onChange);
  onUnmounted(() => media.removeEventListener('change', onChange));
  return fits;
}
