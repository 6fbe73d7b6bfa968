import {useState, type ReactNode} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {Text, type StyleProp, type TextStyle} from 'react-native';

import {postActionWithCookie} from '@/actions/remote/integration';
import {PressableText} from '@/components/press/pressable_text';
import {SECOND} from '@/constants/durations';
import {ALERT} from '@/constants/live_region';
import {useServerUrl} from '@/database/server_context';
import {noteStay} from '@/managers/choice';
import {handleGotoLocation} from '@/managers/navigation/goto_location';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {withTimeLimit} from '@/utils/promises';

type Action = {actionId: string; query: Record<string, string>};
type Shared = {qxBlocksActionCookie?: string; integrationFormat?: string; children: ReactNode};
type Props = Shared & {href: string; postId?: string; baseTextStyle?: StyleProp<TextStyle>};

const ACTION_LINK = /^qxaction:\/\/([A-Za-z0-9]+)(?:\/[^?#]*)?(?:\?([^#]*))?(?:#|$)/;
const MAX_QUERY_LENGTH = 2048;
const TIME_LIMIT_MS = 15 * SECOND;

const messages = defineMessages({
  executing: {id: 'inline_action_button.executing', defaultMessage: 'Executing...'},
  failed: {id: 'inline_action_button.failed', defaultMessage: 'Action failed to execute.'},
  timeout: {id: 'inline_action_button.timeout', defaultMessage: 'Action timed out. Try again.'},
});

/** A link that runs an action of an integration's post. Without a post, or if malformed, it is only a label. */
export function InlineActionButton({href, postId, baseTextStyle, ...props}: Props) {
  const action = parseQxactionHref(href);
  return (
    <Text style={baseTextStyle}>
      {action && postId ? <ActionButton {...props} action={action} postId={postId} /> : props.children}
    </Text>
  );
}

export function parseQxactionHref(href: string): Action | undefined {
  const [, actionId, query = ''] = ACTION_LINK.exec(href) ?? [];
  if (!actionId || query.length > MAX_QUERY_LENGTH) {
    return undefined;
  }
  return {actionId, query: Object.fromEntries(new URLSearchParams(query))};
}

function ActionButton({
  action: {actionId, query},
  postId,
  qxBlocksActionCookie: cookie = '',
  integrationFormat = 'qx_block',
  children,
}: Shared & {action: Action; postId: string}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const serverUrl = useServerUrl();
  const [isPressed, setIsPressed] = useState(false);
  const [failure, setFailure] = useState<'failed' | 'timeout'>();

  const [run, isRunning] = useOneAtATime(async () => {
    setFailure(undefined);
    const isStillHere = noteStay();
    const request = postActionWithCookie(serverUrl, postId, actionId, cookie, '', query, integrationFormat);
    const result = await withTimeLimit(request, TIME_LIMIT_MS).catch(() => undefined);
    if (!result || 'error' in result) {
      setFailure(result ? 'failed' : 'timeout');
    } else if (result.data.goto_location && isStillHere()) {
      await handleGotoLocation(serverUrl, intl, result.data.goto_location);
    }
  });

  return (
    <>
      <PressableText
        role='button'
        aria-busy={isRunning}
        style={[styles.button, isPressed && styles.pressed, isRunning && styles.running]}
        onPress={run}
        onPressedChange={setIsPressed}
      >
        {'\u00a0'}
        {isRunning ? intl.formatMessage(messages.executing) : children}
        {'\u00a0'}
      </PressableText>
      {failure && <Text {...ALERT} style={styles.failure}>{`\n${intl.formatMessage(messages[failure])}`}</Text>}
    </>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  button: {
    ...typography('Body', 200, 'SemiBold'),
    color: theme.buttonBg,
    backgroundColor: changeOpacity(theme.buttonBg, 0.12),
    borderRadius: 4,
  },
  pressed: {backgroundColor: changeOpacity(theme.buttonBg, 0.24)},
  running: {opacity: 0.6},
  failure: {color: theme.errorTextColor},
}));
