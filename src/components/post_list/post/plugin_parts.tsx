import type {ComponentType, ReactElement} from 'react';
import {View} from 'react-native';

import {AGENT_POST_TYPES} from '@/constants/agent';
import {PostTypes} from '@/constants/post';
import type {ScreenName} from '@/constants/screens';
import {TACTORAS_UPDATE_STATUS_POST_TYPE} from '@/constants/tactora';
import {readableWidth} from '@/constants/view';
import type {PostModel} from '@/database/models/post';
import type {UserModel} from '@/database/models/user';
import {AgentMentionReminderPost, AgentPost} from '@/plugins/agents/post_views';
import {EmbeddedBindings} from '@/plugins/apps/post_views';
import {CallsCustomMessage} from '@/plugins/calls/post_views';
import {StatusUpdatePost} from '@/plugins/tactoras/post_views';
import {safeArrayCast} from '@/utils/json';
import {propsOf} from '@/utils/post';

type Shown = {post: PostModel; currentUserId: string; location: ScreenName};

type PluginPart = {
  /** What the view replaces: everything under the header, the text alone, or what stands under the text. */
  place: 'body' | 'text' | 'content';
  /** The view is drawn in posts of this `type`, or in posts that have a list named `prop` in their props. */
  type?: string;
  prop?: string;
  View: ComponentType<Shown>;
  /**
   * The plugin posts in the name of people, not of a bot. Anybody can forge such a post, so the view must not run any
   * action that the post names.
   */
  isByPeople?: boolean;
};

/**
 * Everything that plugins and apps draw in posts. Anybody can send a post of any type and with any props, even
 * `from_bot`; only the author's account tells reliably whether it is a bot's. So a view is drawn only in posts of bots,
 * unless `isByPeople` is set.
 */
export const PLUGIN_PARTS: readonly PluginPart[] = [
  {place: 'body', type: AGENT_POST_TYPES.AGENT_MENTION_REMINDER, View: AgentMentionReminderPost},
  {place: 'body', type: AGENT_POST_TYPES.LLM_POSTBACK, View: AgentPost},
  {place: 'body', type: AGENT_POST_TYPES.LLMBOT, View: AgentPost},
  {place: 'body', type: PostTypes.CUSTOM_CALLS, View: CallsCustomMessage, isByPeople: true},
  {place: 'content', prop: 'app_bindings', View: EmbeddedBindings},
  {place: 'text', type: TACTORAS_UPDATE_STATUS_POST_TYPE, View: StatusUpdatePost, isByPeople: true},
];

/** The view that a plugin draws in this place of the post, if there is one and the author may use it. */
export function pluginPartOf(
  place: PluginPart['place'],
  {author, ...shown}: Shown & {author: UserModel | undefined},
): ReactElement | undefined {
  const {type} = shown.post;
  const props = propsOf(shown.post);
  const part = PLUGIN_PARTS.find(
    (one) => one.place === place && (one.prop ? safeArrayCast(props[one.prop]).length > 0 : one.type === type),
  );
  return part && (part.isByPeople || author?.isBot) ? (
    <View style={readableWidth()}>
      <part.View {...shown} />
    </View>
  ) : undefined;
}
