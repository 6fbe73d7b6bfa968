import {defineMessage} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {ErrorBoundary, ErrorNotice} from '@/components/states/error_boundary';

import {MathView} from './math_view';

type Props = {lines: string[]; fontSize?: number; maxLineHeight?: number};

const FAILED = (
  <ErrorNotice message={defineMessage({id: 'markdown.latex.error', defaultMessage: 'Latex render error'})} />
);

export function LatexLines({lines, fontSize, maxLineHeight}: Props) {
  return (
    <View style={styles.lines}>
      <ErrorBoundary fallback={FAILED}>
        {lines.map((line, index) => (
          <MathView key={index} latexCode={line} fontSize={fontSize} maxHeight={maxLineHeight} />
        ))}
      </ErrorBoundary>
    </View>
  );
}

const styles = StyleSheet.create({lines: {padding: 10, gap: 10}});
