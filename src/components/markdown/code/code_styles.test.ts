import {THEMES} from '@/constants/themes';
import {readableWith} from '@/theme/colors';

import {getCodePalette} from './code_styles';

const CODE_THEMES = ['github', 'monokai', 'solarized-dark', 'solarized-light'];

test.each(CODE_THEMES)('each word of code can be read with the colours of %s, on light and dark pages', (codeTheme) => {
  for (const theme of Object.values(THEMES)) {
    const {background, ...colors} = getCodePalette({...theme, codeTheme});
    for (const color of Object.values(colors)) {
      expect(color).toBe(readableWith(background, color));
    }
  }
});
