import {View} from 'react-native';

import {Button} from '@/components/button';
import {Markdown} from '@/components/markdown';
import type {Theme} from '@/constants/themes';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {isServerDataSource} from '@/utils/message_attachment';

import {ActionSelect} from '../action_select';
import {useBlockSetting} from '../context';
import {isQxButtonHexColor, type QxButton, type QxStaticSelect, type QxText} from '../model';

export function TextBlock({text, is_subtle, size}: QxText) {
  const styles = getStyles(useTheme());
  const {channelId, postId, location, inlineMarkdownActions} = useBlockSetting();
  const [plain, subtle] = size === 'small' ? [styles.small, styles.smallSubtle] : [styles.text, styles.subtle];
  return (
    <View style={styles.paragraphs}>
      <Markdown
        value={text}
        baseTextStyle={is_subtle ? subtle : plain}
        channelId={channelId}
        postId={postId}
        location={location}
        allowInlineActions
        {...inlineMarkdownActions}
      />
    </View>
  );
}

export function DividerBlock({isInRow}: {isInRow: boolean}) {
  const styles = getStyles(useTheme());
  return <View role='separator' style={[styles.rule, isInRow ? styles.upright : styles.level]} />;
}

export function ButtonElement({text, action_id, style, disabled, query, cookie}: QxButton) {
  const theme = useTheme();
  const {onAction} = useBlockSetting();
  const [run, isRunning] = useOneAtATime(() => onAction({actionId: action_id, query, cookie}));
  const isDisabled = disabled || isRunning;
  const tint = style === 'primary' || isDisabled ? undefined : tintOf(style, theme);
  return (
    <Button
      text={text}
      renderLabelAsMarkdown
      emphasis={tint ? 'tertiary' : 'primary'}
      disabled={isDisabled}
      showLoader={isRunning}
      backgroundStyle={tint ? {backgroundColor: changeOpacity(tint, 0.08)} : undefined}
      textStyle={tint ? {color: tint} : undefined}
      buttonContainerStyle={getStyles(theme).button}
      onPress={run}
      testID={`qx_blocks.button.${action_id}`}
    />
  );
}

function tintOf(style = 'default', theme: Theme): string {
  switch (style) {
    case 'danger':
      return theme.errorTextColor;
    case 'good':
    case 'success':
      return '#339970';
    case 'warning':
      return '#CC8F00';
    default:
      return isQxButtonHexColor(style) ? style : theme.buttonBg;
  }
}

export function StaticSelectElement({action_id, options, data_source, query, cookie, ...block}: QxStaticSelect) {
  const {location, channelId, onAction} = useBlockSetting();
  if (!options?.length && !isServerDataSource(data_source)) {
    return null;
  }
  return (
    <ActionSelect
      placeholder={block.placeholder}
      options={options}
      initialValue={block.initial_option}
      dataSource={data_source}
      channelId={channelId}
      disabled={block.disabled}
      location={location}
      onSelect={(selectedOption) => onAction({actionId: action_id, selectedOption, query, cookie})}
      testID={`qx_blocks.static_select.${action_id}`}
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => {
  // A fixed line height would cut off headings.
  const text = {...typography('Body', 200), lineHeight: undefined, color: theme.centerChannelColor};
  const small = {...text, fontSize: typography('Body', 100).fontSize};
  const color = dimmedColor(theme);
  return {
    paragraphs: {flexShrink: 1},
    text,
    small,
    subtle: {...text, color},
    smallSubtle: {...small, color},
    rule: {alignSelf: 'stretch', backgroundColor: changeOpacity(theme.centerChannelColor, 0.12)},
    upright: {width: 1},
    level: {height: 1},
    button: {alignSelf: 'flex-start', maxWidth: '100%'},
  };
});
