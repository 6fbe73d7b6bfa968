import {useEffect, useEffectEvent, useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {FloatingTextInput, type FloatingTextInputProps} from '@/components/floating_text_input';
import {Loading} from '@/components/states/loading';
import {useDelayedSearch} from '@/utils/hooks/use_delayed_search';

import type {BookmarkDraft} from './draft';
import {getComparableUrl, resolveLink} from './resolve_link';

const TYPING_PAUSE_MS = 500;

const messages = defineMessages({
  label: {id: 'channel_bookmark_add.link', defaultMessage: 'Link'},
  help: {
    id: 'channel_bookmark_add.link.input.description',
    defaultMessage: 'Add a link to any post, file, or any external link',
  },
  invalid: {id: 'channel_bookmark_add.link.invalid', defaultMessage: 'Please enter a valid link'},
});

type Props = {
  disabled: boolean;
  /** Gets undefined while the text is not a link, or has not been checked. */
  onResolve: (draft: BookmarkDraft | undefined) => void;
};

/** The link of a new bookmark. After a pause in typing the site is asked for its address, title and icon. */
export function BookmarkLink({disabled, onResolve}: Props) {
  const {formatMessage} = useIntl();
  const [text, setText] = useState('');
  const term = getComparableUrl(text) || undefined;
  const {result, isLoading} = useDelayedSearch({term, waitMs: TYPING_PAUSE_MS, search: resolveLink});
  const resolved = isLoading ? undefined : result;
  const handOver = useEffectEvent(onResolve);
  useEffect(() => handOver(resolved), [resolved]);
  return (
    <LinkField
      value={text}
      onChangeText={setText}
      editable={!disabled}
      autoFocus
      error={term && !isLoading && !result ? formatMessage(messages.invalid) : undefined}
      endAdornment={isLoading && <Loading size='small' />}
    />
  );
}

export function LinkField(props: FloatingTextInputProps) {
  const {formatMessage} = useIntl();
  return (
    <FloatingTextInput
      label={formatMessage(messages.label)}
      helpText={formatMessage(messages.help)}
      rawInput
      returnKeyType='go'
      disableFullscreenUI
      testID='channel_bookmark.link.input'
      {...props}
    />
  );
}
