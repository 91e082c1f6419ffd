import { onUnmounted, type Ref, ref } from 'vue';

/** Returns whether the page matches a media query, updated as long as the component is mounted. */
export function useMedia(media: MediaQueryList): Readonly<Ref<boolean>> {
  const fits = ref(media.matches);
  const onChange = () => {
    fits.value = media.matches;
  };
  media.addEventListener('change', onChange);
  onUnmounted(() => media.removeEventListener('change', onChange));
  return fits;
}
