import {Text, View} from 'react-native';
import {SvgXml} from 'react-native-svg';

import {loweredBy} from '@/platform/lowered';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';
import {untilItSucceeds} from '@/utils/promises';

import {slowWork} from '../slow_work';

type Props = {
  latexCode: string;
  fontSize?: number;
  /** Whether the formula stands on a line of its own instead of within a text. */
  displayMode?: boolean;
  /** A formula larger than this is scaled down. The defaults are the largest picture that a phone can still hold. */
  maxWidth?: number;
  maxHeight?: number;
};

/** The height of an "x" in our font, relative to the font size. */
const X_HEIGHT = 0.52;

const useFormula = slowWork(async (latex: string, display: boolean) =>
  (await untilItSucceeds(() => import('./typeset'))).typeset(latex, display),
);

export function MathView({latexCode, fontSize = 14, displayMode = true, maxWidth = 2400, maxHeight = 800}: Props) {
  const theme = useTheme();
  const formula = useFormula(latexCode, displayMode);
  if (!formula) {
    return <View style={{width: fontSize, height: fontSize}} />;
  }
  if ('error' in formula) {
    return <Text style={{...typography(), color: theme.errorTextColor}}>{`Render error: ${formula.error}`}</Text>;
  }
  if (formula.width <= 0 || formula.height <= 0) {
    return null;
  }

  const scale = Math.min(fontSize * X_HEIGHT, maxWidth / formula.width, maxHeight / formula.height);
  const size = {width: formula.width * scale, height: formula.height * scale};
  const onBaseline = !displayMode && loweredBy(Math.min(formula.depth * scale, fontSize / 2));
  return (
    <View accessible role='img' accessibilityLabel={latexCode} style={[size, onBaseline]}>
      <SvgXml xml={formula.svg} color={theme.centerChannelColor} {...size} />
    </View>
  );
}
