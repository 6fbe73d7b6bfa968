/**
 * Maps each font family name to its bundled file. The keys must match the names that `typography`
 * builds: the bare family for the regular weight, else family, hyphen and weight, so a heading of
 * size 200 asks for `Metropolis-SemiBold`.
 */
export const ICON_FONT = 'vimbra-icons';

/** Every font of the app by its family name, as `loadFonts` takes them. */
export const FONT_FILES: Record<string, number> = {
  [ICON_FONT]: require('../../assets/fonts/vimbra-icons.ttf'),
  Metropolis: require('../../assets/fonts/metropolis_regular.otf'),
  'Metropolis-Light': require('../../assets/fonts/metropolis_light.otf'),
  'Metropolis-SemiBold': require('../../assets/fonts/metropolis_semi_bold.otf'),
  OpenSans: require('@expo-google-fonts/open-sans/400Regular/OpenSans_400Regular.ttf'),
  'OpenSans-Bold': require('@expo-google-fonts/open-sans/700Bold/OpenSans_700Bold.ttf'),
  'OpenSans-Italic': require('@expo-google-fonts/open-sans/400Regular_Italic/OpenSans_400Regular_Italic.ttf'),
  'OpenSans-Light': require('@expo-google-fonts/open-sans/300Light/OpenSans_300Light.ttf'),
  'OpenSans-SemiBold': require('@expo-google-fonts/open-sans/600SemiBold/OpenSans_600SemiBold.ttf'),
};
