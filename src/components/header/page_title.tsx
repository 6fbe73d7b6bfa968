import {Text, type TextProps} from 'react-native';

import {typography} from '@/theme/typography';

/** By its size, how much larger a title gets at most. In still larger letters, most titles would be cut. */
const MAX_SCALES = {200: 1.5, 300: 1.5, 700: 1.5, 800: 1};

export function PageTitle({size, style, ...props}: TextProps & {size: keyof typeof MAX_SCALES}) {
  const maxScale = MAX_SCALES[size];
  return (
    <Text
      role='heading'
      maxFontSizeMultiplier={maxScale}
      {...props}
      style={[typography('Heading', size, 'SemiBold', maxScale), style]}
    />
  );
}
