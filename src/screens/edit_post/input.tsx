import {PortalHost} from '@gorhom/portal';
import {useRef, useState} from 'react';
import {useIntl} from 'react-intl';
import {View} from 'react-native';

import {Autocomplete} from '@/components/composer/autocomplete/autocomplete';
import {type TextSetters, useKeyboardState} from '@/components/composer/keyboard/state';
import {useSharedCursor} from '@/components/composer/keyboard/use_shared_cursor';
import {QUICK_ACTIONS_HEIGHT, QuickActions} from '@/components/composer/quick_actions/quick_actions';
import {Uploads} from '@/components/composer/uploads/uploads';
import {useHeaderPress} from '@/components/header/header_action';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {observeConfigValue} from '@/database/queries/config';
import {useServer} from '@/database/server_context';
import {ComposerInput, KeepFocus} from '@/platform/composer_input';
import {useKeyboardOverlap} from '@/platform/keyboard';
import {type Rewritable, useRewriting} from '@/plugins/agents/rewriting';
import {RewritingIndicator} from '@/plugins/agents/rewriting_indicator';
import {dimmedColor, getKeyboardAppearanceFromTheme} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {MentionPick} from '@/types/draft';
import {useIsCopyProtected} from '@/utils/copy_protection';
import {emptyFunction} from '@/utils/functions';
import {whenTypingPauses} from '@/utils/hands';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';
import {useMeasuredSize} from '@/utils/hooks/use_measured_size';
import type {MarkedText} from '@/utils/marked_text';
import {isMinimumServerVersion} from '@/utils/server_version';

import type {Attachments} from './use_attachments';

type Props = {
  post: PostModel;
  text: string;
  picks: readonly MentionPick[];
  setText: TextSetters['updateValue'];
  replaceText: (text: MarkedText) => void;
  cursor: number;
  setCursor: TextSetters['updateCursorPosition'];
  onMentionPicked: (pick: MentionPick) => void;
  attachments: Attachments;
  rewritable: Rewritable;
};

/** Waits until the screen has slid in. */
const FOCUS_DELAY_MS = 320;
const SUGGESTIONS_GAP = 8;
const FIELD_ID = 'edit_post.message.input';
const PORTAL = 'edit_post.suggestions';

/** The text field, with the composer's suggestions, files and tools. */
export function EditPostInput({
  post,
  text,
  picks,
  setText,
  replaceText,
  cursor,
  setCursor,
  onMentionPicked,
  attachments,
  rewritable,
}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const {inputRef} = useKeyboardState();
  useSharedCursor({cursorPosition: cursor, updateValue: setText, updateCursorPosition: setCursor});
  const [isFocused, setIsFocused] = useState(false);
  const area = useRef<View>(null);
  const overlap = useKeyboardOverlap(area);
  const [height = 0, measureArea] = useMeasuredSize('height');
  const [fieldHeight = 100, measureField] = useMeasuredSize('height');
  const bottom = overlap + SUGGESTIONS_GAP + QUICK_ACTIONS_HEIGHT;

  const timer = useLatestTimer();
  useDidMount(() =>
    timer.start(FOCUS_DELAY_MS, async () => {
      // After a refusal the editor comes back, and by then the user may be typing the next message.
      await whenTypingPauses();
      inputRef.current?.focus();
    }),
  );

  return (
    <View ref={area} onLayout={measureArea} style={styles.fill}>
      <KeepFocus style={[styles.fill, {paddingBottom: overlap}]}>
        <View onLayout={measureField} style={styles.fill}>
          <ComposerInput
            ref={inputRef}
            value={text}
            onChangeText={setText}
            onSelectionChange={setCursor}
            onFocus={() => setIsFocused(true)}
            onBlur={() => setIsFocused(false)}
            onPasteFiles={emptyFunction}
            allowCopyPaste={!useIsCopyProtected()}
            editable={!useRewriting(rewritable).isRunning}
            onCtrlEnter={useHeaderPress()}
            wantsFocus
            placeId={Screens.EDIT_POST}
            placeholder={intl.formatMessage({id: 'edit_post.editPost', defaultMessage: 'Edit the post...'})}
            placeholderColor={dimmedColor(theme)}
            keyboardAppearance={getKeyboardAppearanceFromTheme(theme)}
            minHeight={fieldHeight}
            maxHeight={fieldHeight}
            style={styles.field}
            nativeID={FIELD_ID}
            testID={FIELD_ID}
          />
        </View>
        <Tools {...{post, text, picks, setText, replaceText, attachments, rewritable}} />
      </KeepFocus>
      {isFocused && (
        <Autocomplete
          position={bottom}
          availableSpace={height - bottom}
          channelId={post.channelId}
          rootId={post.rootId}
          value={text}
          cursorPosition={cursor}
          updateValue={setText}
          picks={picks}
          portalName={PORTAL}
          onMentionPicked={onMentionPicked}
        />
      )}
      <PortalHost name={PORTAL} />
    </View>
  );
}

function Tools({
  post,
  text,
  picks,
  setText,
  replaceText,
  attachments,
  rewritable,
}: Pick<Props, 'post' | 'text' | 'picks' | 'setText' | 'replaceText' | 'attachments' | 'rewritable'>) {
  const {database} = useServer();
  const version = useObserved(() => observeConfigValue(database, 'Version'), [database]);
  // Older servers cannot change the files of a post.
  if (!isMinimumServerVersion(version, 10, 5)) {
    return null;
  }
  return (
    <View>
      <RewritingIndicator rewritable={rewritable} text={{value: text, picks, replaceText}} />
      <Uploads
        channelId={post.channelId}
        rootId={post.rootId}
        currentUserId={post.userId}
        files={attachments.files}
        edited={attachments}
      />
      <QuickActions
        rewritable={rewritable}
        value={text}
        updateValue={setText}
        fileCount={attachments.files.length}
        maxFileCount={attachments.maxFileCount}
        canUploadFiles={attachments.canUploadFiles}
        addFiles={attachments.addFiles}
        testID='edit_post.quick_actions'
      />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  fill: {flex: 1},
  field: {...typography('Body', 200), padding: 16, textAlignVertical: 'top', color: theme.centerChannelColor},
}));
