import {processColor, Text} from 'react-native';

import {postActionWithCookie, selectAttachmentMenuAction} from '@/actions/remote/integration';
import {EmojiWrapper} from '@/components/emoji';
import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {ActionSelect} from '@/components/qx_blocks/action_select';
import {reEmoji, reEmoticon, reMain} from '@/constants/emoji';
import type {Theme} from '@/constants/themes';
import {useServerUrl} from '@/database/server_context';
import {tellingFailure} from '@/managers/snack_bar';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import type {PostAction} from '@/types/message_attachment';
import {getEmoticonName} from '@/utils/emoji/text';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {getStatusColors} from '@/utils/message_attachment';
import {secureGetFromRecord} from '@/utils/type_tests';

import type {Place} from '../place';
import {getStyles} from './styles';

type NamedAction = PostAction & {id: string; name: string};
type Props = {action: NamedAction; place: Place};

export function AttachmentActions({actions, place}: {actions: PostAction[]; place: Place}) {
  return actions.filter(isNamed).map((action, index) => {
    const Control = action.type === 'select' ? ActionMenu : ActionButton;
    return <Control key={`${index}-${action.id}`} action={action} place={place} />;
  });
}

function isNamed(action: PostAction): action is NamedAction {
  return Boolean(action.id && action.name);
}

function ActionMenu({action, place}: Props) {
  const serverUrl = useServerUrl();
  return (
    <ActionSelect
      placeholder={action.name}
      options={action.options}
      initialValue={action.default_option}
      dataSource={action.data_source}
      disabled={action.disabled}
      location={place.location}
      onSelect={(value) => tellingFailure(selectAttachmentMenuAction(serverUrl, place.postId, action.id, value))}
      testID={`message_attachment.${action.name}`}
    />
  );
}

function ActionButton({action: {id, name, style, disabled, cookie = ''}, place}: Props) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const serverUrl = useServerUrl();
  const [run, isRunning] = useOneAtATime(() =>
    tellingFailure(postActionWithCookie(serverUrl, place.postId, id, cookie)),
  );
  const color = buttonColor(style, theme);
  const bodyStyle = usePressableOpacityStyle([
    styles.button,
    disabled ? styles.disabledButton : {backgroundColor: changeOpacity(color, 0.08)},
  ]);
  const labelStyle = [styles.label, {color}];
  return (
    <PressArea onPress={() => run()} disabled={disabled} aria-busy={isRunning} style={bodyStyle}>
      <Text style={labelStyle}>
        {splitLabel(name).map(({literal, emojiName}, index) =>
          emojiName ? (
            <EmojiWrapper key={index} emojiName={emojiName} literal={literal} textStyle={labelStyle} />
          ) : (
            literal
          ),
        )}
      </Text>
    </PressArea>
  );
}

/** A style names a status, a colour of the theme or any colour at all. The answer is hex, so that it can be thinned. */
function buttonColor(style = '', theme: Theme): string {
  const color = processColor(secureGetFromRecord({...theme, ...getStatusColors(theme)}, style) ?? style);
  return typeof color === 'number' ? `#${(color & 0xffffff).toString(16).padStart(6, '0')}` : theme.centerChannelColor;
}

function splitLabel(label: string) {
  const pieces: {literal: string; emojiName?: string}[] = [];
  let rest = label;
  while (rest) {
    const code = reEmoji.exec(rest);
    const emoji = (code ?? reEmoticon.exec(rest))?.[0];
    const literal = emoji || reMain.exec(rest)?.[0] || rest;
    pieces.push({literal, emojiName: code?.[1] ?? (emoji && getEmoticonName(emoji))});
    rest = rest.slice(literal.length);
  }
  return pieces;
}
