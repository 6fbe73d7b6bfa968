import {type ReactElement, type ReactNode, useEffect, useRef} from 'react';

import {FormattedText} from '@/components/formatted_text';
import {SearchBar} from '@/components/search/search_bar';
import {holdTyping} from '@/platform/composer_input';
import {fieldsHearArrowKeys} from '@/platform/keyboard';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import type {Entry} from './entries';
import {EntryList} from './entry_list';
import {useArrowKeys} from './use_arrow_keys';

type Props = {
  term: string;
  onChangeTerm: (term: string) => void;
  onCancel: () => void;
  /** The conversations viewed last or, once something is typed, those that match it. */
  entries: Entry[];
  /** What Enter chooses until an arrow key is pressed. */
  best?: Entry;
  /** The entries still belong to the previous term. Enter then waits for those of the current one. */
  isOutdated: boolean;
  onPress: (entry: Entry) => void;
  /** Shown below the field until something is typed. */
  options?: ReactNode;
  noMatch?: ReactElement;
  showLoading?: boolean;
  testID: string;
};

/** A field for a part of a conversation's name, and below it the conversations to choose from. */
export function EntrySearch({
  term,
  entries,
  best = entries[0],
  isOutdated,
  onPress,
  options,
  noMatch,
  showLoading,
  ...props
}: Props) {
  const styles = getStyles(useTheme());
  const {fieldProps, ...marked} = useArrowKeys(entries, best, term, onPress);
  const haveArrived = !isOutdated && Boolean(best || !showLoading);
  const earlyEnter = useEarlyEnter(haveArrived, () => best && onPress(best));
  return (
    <>
      <SearchBar
        {...fieldProps}
        {...(fieldsHearArrowKeys && !haveArrived && {onSubmitEditing: earlyEnter.remember})}
        autoFocus
        blurOnSubmit={false}
        value={term}
        onChangeText={(text) => {
          earlyEnter.forget();
          props.onChangeTerm(text);
        }}
        onCancel={props.onCancel}
        showLoading={showLoading}
        containerStyle={styles.field}
        testID={props.testID}
      />
      {!term && options}
      {!term && entries.length > 0 && (
        <FormattedText
          id='mobile.channel_list.recent'
          defaultMessage='Recent'
          role='heading'
          aria-level={2}
          style={styles.heading}
        />
      )}
      <EntryList {...marked} entries={entries} onPress={onPress} empty={term ? noMatch : undefined} />
    </>
  );
}

/** Enter can come before the entries do. It is remembered until they have arrived, and so is what is typed after it. */
function useEarlyEnter(haveArrived: boolean, choose: () => void) {
  const dropTyped = useRef<() => void>(undefined);
  function forget() {
    dropTyped.current?.();
    dropTyped.current = undefined;
  }

  useEffect(() => {
    if (haveArrived && dropTyped.current) {
      choose();
      forget();
    }
  });
  useEffect(() => forget, []);
  return {forget, remember: () => void (dropTyped.current ??= holdTyping(forget))};
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  field: {marginHorizontal: 20, marginTop: 20, marginBottom: 12},
  heading: {
    ...typography('Heading', 75),
    marginHorizontal: 20,
    marginTop: 20,
    marginBottom: 8,
    textTransform: 'uppercase',
    color: dimmedColor(theme),
  },
}));
