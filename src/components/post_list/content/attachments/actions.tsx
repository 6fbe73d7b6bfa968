import {processColor} from 'react-native';

import {postActionWithCookie, selectAttachmentMenuAction} from '@/actions/remote/integration';
import {ActionSelect} from '@/components/qx_blocks/action_select';
import type {Theme} from '@/constants/themes';
import {useServerUrl} from '@/database/server_context';
import {tellingFailure} from '@/managers/snack_bar';
import {useTheme} from '@/theme/provider';
import type {PostAction} from '@/types/message_attachment';
import {getStatusColors} from '@/utils/message_attachment';
import {secureGetFromRecord} from '@/utils/type_tests';

import type {PostContext} from '../post_context';
import {PostButton} from './button';

type Props = {action: PostAction; context: PostContext};

export function AttachmentActions({actions, context}: {actions: PostAction[]; context: PostContext}) {
  return actions.map((action, index) => {
    const Control = action.type === 'select' ? ActionMenu : ActionButton;
    return <Control key={`${index}-${action.id}`} action={action} context={context} />;
  });
}

function ActionMenu({action, context}: Props) {
  const serverUrl = useServerUrl();
  return (
    <ActionSelect
      placeholder={action.name}
      options={action.options}
      initialValue={action.default_option}
      dataSource={action.data_source}
      channelId={context.channelId}
      disabled={action.disabled}
      location={context.location}
      onSelect={(value) => tellingFailure(selectAttachmentMenuAction(serverUrl, context.postId, action.id, value))}
      testID={`message_attachment.${action.name}`}
    />
  );
}

function ActionButton({action: {id, name, style, disabled, cookie}, context}: Props) {
  const theme = useTheme();
  const serverUrl = useServerUrl();
  return (
    <PostButton
      label={name}
      color={buttonColor(style, theme)}
      disabled={disabled}
      onPress={() => tellingFailure(postActionWithCookie(serverUrl, context.postId, id, cookie))}
    />
  );
}

/** `style` names a status or a theme colour, or is itself a colour. `changeOpacity` needs the result in hex. */
function buttonColor(style: string, theme: Theme): string {
  const color = processColor(secureGetFromRecord({...theme, ...getStatusColors(theme)}, style) ?? style);
  return typeof color === 'number' ? `#${(color & 0xffffff).toString(16).padStart(6, '0')}` : theme.centerChannelColor;
}
