/*
 * Draws what an app has embedded in its post. The raw `app_bindings` of the post are cleaned into
 * boxes, and the entries of a box become buttons or, if they have entries of their own, menus.
 * Both kinds run through `useAppBinding`, which calls the app and shows its reply, so nothing here
 * handles answers itself.
 */
import {useMemo} from 'react';
import {StyleSheet, View} from 'react-native';

import {Markdown} from '@/components/markdown';
import {PostButton} from '@/components/post_list/content/attachments/button';
import {getStyles} from '@/components/post_list/content/attachments/styles';
import {ActionSelect} from '@/components/qx_blocks/action_select';
import {ShowMore} from '@/components/show_more';
import {AppBindingLocations} from '@/constants/app';
import type {ScreenName} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';
import {useTheme} from '@/theme/provider';
import type {AppBinding} from '@/types/app';
import {propsOf} from '@/utils/post';

import {readEmbeddedBindings, runnableEntries} from './cleaning';
import {answerRootOf, usePostContext} from './post_context';
import {useAppBinding} from './use_app_binding';

/**
 * Goes in front of the location of a pressed button, and `useAppBinding` copies the joined
 * location into the context for the app.
 */
const {IN_POST} = AppBindingLocations;

type Props = {post: PostModel; location: ScreenName};

/** The boxes with buttons and menus that an app has put under its post. */
export function EmbeddedBindings({post, location}: Props) {
  const styles = getStyles(useTheme());
  const given = propsOf(post).app_bindings;
  // Cleaning walks through nested data, so it is repeated only when the post brings another value.
  const boxes = useMemo(() => readEmbeddedBindings(given), [given]);
  return (
    <View style={styles.stack}>
      {boxes.map((box, index) => (
        <EmbeddedBinding key={index} box={box} post={post} location={location} />
      ))}
    </View>
  );
}

function EmbeddedBinding({box: {label, description, bindings}, post, location}: Props & {box: AppBinding}) {
  const styles = getStyles(useTheme());
  // Shared by the title and the description, so that both are drawn for the same channel and
  // screen.
  const place = {channelId: post.channelId, location, disableGallery: true};
  return (
    <View style={styles.box} testID='app_binding'>
      {label ? (
        <View>
          <Markdown
            {...place}
            value={label}
            baseTextStyle={styles.title}
            disableAtMentions
            disableChannelLink
            disableHashtags
          />
        </View>
      ) : null}
      {description ? (
        <ShowMore windowShare={0.4}>
          <Markdown {...place} value={description} baseTextStyle={styles.text} />
        </ShowMore>
      ) : null}
      <View style={layout.controls}>
        {bindings?.map((binding) => {
          // An empty list of entries counts as none, and so gives a button.
          const Control = binding.bindings?.length ? BindingMenu : BindingButton;
          return <Control key={binding.location} binding={binding} post={post} location={location} />;
        })}
      </View>
    </View>
  );
}

function BindingButton({binding, post, location}: Props & {binding: AppBinding}) {
  const theme = useTheme();
  // For a top-level post in a channel the second argument is an empty string. It still counts as
  // given, so the default of `useAppBinding` does not replace it.
  const run = useAppBinding(usePostContext(post), answerRootOf(post, location));
  return (
    <View style={layout.button}>
      <PostButton
        label={binding.label ?? ''}
        color={theme.buttonBg}
        onPress={() => run({...binding, location: `${IN_POST}${binding.location}`})}
      />
    </View>
  );
}

function BindingMenu({binding: {label = '', bindings}, post, location}: Props & {binding: AppBinding}) {
  // The options and the lookup in `onSelect` must use this same list, because a choice comes back
  // only as a location.
  const entries = runnableEntries(bindings);
  // A top-level post names itself as `root_id`, so the app knows the thread, while the answer's
  // root follows the screen: with post `p` in a channel, `root_id` is `p` and the answer's root is
  // empty.
  const run = useAppBinding({...usePostContext(post), root_id: post.rootId || post.id}, answerRootOf(post, location));
  return (
    <ActionSelect
      placeholder={label}
      options={entries.map((entry) => ({text: entry.label, value: entry.location}))}
      channelId={post.channelId}
      location={location}
      onSelect={async (value) => {
        // If two entries share a location, the first one runs. A value that matches none runs
        // nothing. Otherwise the result is handed back to the menu.
        const entry = entries.find((one) => one.location === value);
        return entry && run(entry);
      }}
      testID={`app_binding.${label}`}
    />
  );
}

const layout = StyleSheet.create({
  // A menu takes a whole line.
  controls: {flexDirection: 'row', flexWrap: 'wrap', gap: 8},
  // A long label goes on in the next line.
  button: {maxWidth: '100%'},
});
