import {useState} from 'react';

import {AutoCompleteSelector} from '@/components/forms/auto_complete_selector';
import type {ScreenName} from '@/constants/screens';
import type {PostActionOption} from '@/types/message_attachment';
import {isFailure} from '@/utils/errors';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';
import {filterOptions} from '@/utils/message_attachment';

import type {QxOption} from './model';

type Props = {
  placeholder: string;
  options?: PostActionOption[];
  initialValue?: string;
  dataSource?: string;
  channelId: string;
  disabled?: boolean;
  location: ScreenName;
  /** Gives the result of an action. */
  onSelect: (value: string) => Promise<unknown>;
  testID: string;
};

/** A menu in a post. It shows the reader's pick until that is refused, or the integration names another value. */
export function ActionSelect({options, initialValue, onSelect, ...field}: Props) {
  const offered = filterOptions(options);
  const initial = offered?.find(({value}) => value === initialValue)?.value;
  const [pick, setPick] = useState<{value: string; replaces?: string}>();

  const select = usePreventDoubleTap(async (selection: QxOption | QxOption[]) => {
    const [{value}] = [selection].flat();
    const picked = {value, replaces: initial};
    setPick(picked);
    if (isFailure(await onSelect(value))) {
      setPick((latest) => (latest === picked ? pick : latest));
    }
  });

  const selected = pick && pick.replaces === initial ? pick.value : (initial ?? '');
  return <AutoCompleteSelector {...field} options={offered} selected={selected} onSelected={select} />;
}
