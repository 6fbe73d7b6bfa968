import type {ReactNode} from 'react';
import {Text, View} from 'react-native';

import type {Theme} from '@/constants/themes';
import {useIsTablet} from '@/platform/device';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {MenuDivider} from '../menu_divider';
import type {IconName} from '../vimbra_icon';
import {BottomSheetButton} from './button';
import {SHEET_PADDING, TITLE_SEPARATOR_MARGIN, TITLE_SEPARATOR_MARGIN_TABLET} from './sizes';

type Props = {
  title?: string;
  showTitle?: boolean;
  titleSeparator?: boolean;
  showButton?: boolean;
  buttonText?: string;
  buttonIcon?: IconName;
  disableButton?: boolean;
  onPress?: () => void;
  children?: ReactNode;
  testID?: string;
};

/** The usual body of a sheet: a title, the content and a button. */
export function BottomSheetContent({title, showTitle = Boolean(title), children, testID, ...props}: Props) {
  const styles = getStyles(useTheme());
  const gap = useIsTablet() ? TITLE_SEPARATOR_MARGIN_TABLET : TITLE_SEPARATOR_MARGIN;
  return (
    <View style={styles.content} testID={testID && `${testID}.screen`}>
      {showTitle && (
        <Text role='heading' numberOfLines={1} style={styles.title} testID={testID && `${testID}.title`}>
          {title}
        </Text>
      )}
      {props.titleSeparator && (
        <MenuDivider marginTop={0} marginBottom={gap} marginLeft={-SHEET_PADDING} marginRight={-SHEET_PADDING} />
      )}
      {children}
      {props.showButton && (
        <View style={styles.button}>
          <BottomSheetButton
            text={props.buttonText}
            icon={props.buttonIcon}
            disabled={props.disableButton}
            onPress={() => props.onPress?.()}
            testID={testID && `${testID}.button`}
          />
        </View>
      )}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme: Theme) => ({
  content: {flex: 1},
  title: {
    ...typography('Heading', 600),
    flexShrink: 0,
    marginTop: 4,
    marginBottom: 12,
    color: theme.centerChannelColor,
  },
  button: {marginHorizontal: -SHEET_PADDING},
}));
