import type {ReactNode} from 'react';
import {defineMessage, useIntl} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';

import {openCopySheet} from '@/components/bottom_sheet/copy_sheet';
import {FormattedText} from '@/components/formatted_text';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {dropSecondPress} from '@/platform/focus';
import {keyboard} from '@/platform/keyboard';
import {nextFrame} from '@/platform/time';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {getHighlightLanguageName} from '@/utils/code_languages';
import {isCopyProtected} from '@/utils/copy_protection';

type Props = {
  /** The whole code, of which `children` show only the beginning. */
  content: string;
  language: string;
  hiddenLines: number;
  onOpen: (title: string) => void;
  children: ReactNode;
  testID: string;
};

const COPY_CODE = defineMessage({id: 'mobile.markdown.code.copy_code', defaultMessage: 'Copy Code'});

/** The box around the first lines of a block of code or formulas. A press opens the whole, a long press copies it. */
export function CodeFrame({content, language, hiddenLines, onOpen, children, testID}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const languageName = getHighlightLanguageName(language) || language;

  const open = () => {
    const title = languageName
      ? intl.formatMessage({id: 'mobile.routes.code', defaultMessage: '{language} Code'}, {language: languageName})
      : intl.formatMessage({id: 'mobile.routes.code.noLanguage', defaultMessage: 'Code'});
    dropSecondPress();
    nextFrame(() => onOpen(title));
    return keyboard.dismiss();
  };

  return (
    <TouchFeedback
      type='opacity'
      onPress={open}
      onLongPress={() => openCopySheet(COPY_CODE, content)}
      style={styles.frame}
      testID={testID}
    >
      <View {...(!isCopyProtected() && {dataSet: {copied: content}})} style={styles.content}>
        {children}
        <View style={styles.notes}>
          {hiddenLines > 0 && (
            <FormattedText
              id='mobile.markdown.code.plusMoreLines'
              defaultMessage='+{count, number} more {count, plural, one {line} other {lines}}'
              values={{count: hiddenLines}}
              style={styles.note}
            />
          )}
          {languageName ? <Text style={[styles.note, styles.language]}>{languageName}</Text> : null}
        </View>
      </View>
    </TouchFeedback>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  frame: {
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: changeOpacity(theme.centerChannelColor, 0.15),
    borderRadius: 3,
    overflow: 'hidden',
    outlineOffset: 1,
  },
  content: {pointerEvents: 'none', userSelect: 'none'},
  notes: {flexDirection: 'row'},
  note: {
    ...typography('Body', 50),
    paddingHorizontal: 8,
    paddingVertical: 3,
    color: dimmedColor(theme),
  },
  language: {marginLeft: 'auto'},
}));
