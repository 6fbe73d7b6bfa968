import {Portal} from '@gorhom/portal';
import type {ReactNode} from 'react';
import {type StyleProp, useWindowDimensions, View, type ViewStyle} from 'react-native';

import {useObserved} from '@/database/hooks';
import {observeTeamIdOfChannel} from '@/database/queries/channel';
import {useServer} from '@/database/server_context';
import {KeepFocus} from '@/platform/composer_input';
import {device, useIsTablet} from '@/platform/device';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

import {useChannelSuggestions} from './lists/channels';
import {useAppCommandSuggestions, useCommandSuggestions} from './lists/commands';
import {useEmojiSuggestions} from './lists/emojis';
import {type OnMentionPicked, useMentionSuggestions} from './lists/mentions';
import type {Scope, Section} from './suggestion';
import {SuggestionList} from './suggestion_list';
import {useActiveRow} from './use_active_row';
import {type Field, type TypedText, useTypedText} from './use_typed_text';

/** The greatest height of a list of suggestions. */
const MAX_LIST_HEIGHT = 230;
/** The list is this much lower on a tablet in landscape, where the keyboard leaves less room. */
const MAX_LIST_TABLET_DIFF = 90;

type BoxProps = {
  /** How far the box's lower edge is above its parent's or, with `growDown`, its upper edge below the parent's. */
  position: number;
  availableSpace: number;
  growDown?: boolean;
  useAllAvailableSpace?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
};

type Props = Field &
  BoxProps &
  Partial<Scope> & {
    autocompleteProviders?: typeof ALL_PROVIDERS;
    shouldDirectlyReact?: boolean;
    /** Gets the people whose display names are inserted. If not given, usernames are inserted instead. */
    onMentionPicked?: OnMentionPicked;
    /** The host to draw in. If not given, the box is drawn in place. */
    portalName?: string;
  };

const ALL_PROVIDERS = {user: true, channel: true, emoji: true, slash: true};

/** The suggestions for what is being typed in a field. Mount it while that field has the focus. */
export function Autocomplete(props: Props) {
  const {database} = useServer();
  const {channelId = ''} = props;
  const usualTeamId = useObserved(() => observeTeamIdOfChannel(database, channelId), [database, channelId]);
  const teamId = props.teamId || usualTeamId;
  return teamId ? <TeamAutocomplete key={teamId} {...props} teamId={teamId} /> : null;
}

function TeamAutocomplete(props: Props & {teamId: string}) {
  const text = useTypedText(props);
  const sections = useSections(text, props);
  const marked = useActiveRow(sections, text);
  if (sections.length === 0) {
    return null;
  }

  const box = (
    <Box {...props}>
      <SuggestionList sections={sections} {...marked} />
    </Box>
  );
  return props.portalName ? <Portal hostName={props.portalName}>{box}</Portal> : box;
}

/** An app's command hides all other lists. Other commands show only if there is nothing else to suggest. */
function useSections(text: TypedText, props: Props & {teamId: string}): Section[] {
  const {
    teamId,
    channelId,
    rootId,
    isSearch = false,
    withoutApps,
    autocompleteProviders: wanted = ALL_PROVIDERS,
  } = props;
  const scope = {teamId, channelId, rootId, isSearch, withoutApps};

  const ofApps = useAppCommandSuggestions(text, scope, wanted.slash && !withoutApps);
  const isFree = ofApps.length === 0;
  const words = [
    ...useMentionSuggestions(text, scope, isFree && wanted.user, props.onMentionPicked),
    ...useChannelSuggestions(text, scope, isFree && wanted.channel),
    ...useEmojiSuggestions(text, scope, isFree && wanted.emoji, props.shouldDirectlyReact),
  ];
  const commands = useCommandSuggestions(text, scope, isFree && wanted.slash && words.length === 0);
  return [...ofApps, ...words, ...commands];
}

function Box({
  position,
  availableSpace,
  growDown,
  useAllAvailableSpace,
  containerStyle,
  children,
}: BoxProps & {children: ReactNode}) {
  const styles = getStyles(useTheme());
  const {width, height} = useWindowDimensions();
  const cap = MAX_LIST_HEIGHT - (useIsTablet() && width > height && !device.hasMouse() ? MAX_LIST_TABLET_DIFF : 0);
  const place = {
    [growDown ? 'top' : 'bottom']: position,
    maxHeight: useAllAvailableSpace ? availableSpace : Math.min(availableSpace, cap),
  };
  return (
    <View style={[styles.box, place, containerStyle]} testID='autocomplete'>
      <KeepFocus style={styles.content}>{children}</KeepFocus>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  box: {
    position: 'absolute',
    // Above a channel's header and bookmarks, where the keyboard leaves little room.
    zIndex: 11,
    left: 8,
    right: 8,
    overflow: 'hidden',
    borderWidth: 1,
    borderRadius: 8,
    borderColor: changeOpacity(theme.centerChannelColor, 0.2),
    backgroundColor: theme.centerChannelBg,
    boxShadow: '0 2px 8px rgba(0, 0, 0, 0.12)',
  },
  content: {flexShrink: 1},
}));
