import {type ReactElement, useState} from 'react';
import type {MessageDescriptor} from 'react-intl';
import {FlatList, StyleSheet} from 'react-native';

import {LongPressIllustration} from '@/components/illustrations/long_press';
import {MenuDivider} from '@/components/menu/menu_divider';
import {Tooltip} from '@/components/tutorial/tooltip';
import {TooltipHint} from '@/components/tutorial/tooltip_hint';
import {type TutorialKey, useTutorialOnce} from '@/components/tutorial/use_tutorial_once';

import {DraftAndScheduledPost} from './row';
import type {Unsent} from './unsent';

type Props = {
  posts: Unsent[];
  /** The hint that teaches the long press on the first row. It shows once, while the list is in sight. */
  hint: {key: TutorialKey; message: MessageDescriptor};
  isInSight: boolean;
  empty: ReactElement;
  testID: string;
};

export function UnsentList({posts, hint, isInSight, empty, testID}: Props) {
  const [swipedId, setSwipedId] = useState<string>();
  const {visible, close} = useTutorialOnce(hint.key);

  const renderRow = ({item, index}: {item: Unsent; index: number}) => (
    <Tooltip
      visible={visible && isInSight && index === 0}
      onClose={close}
      placement='bottom'
      width={247}
      content={
        <TooltipHint
          picture={<LongPressIllustration />}
          message={hint.message}
          onClose={close}
          testID='draft.tooltip'
        />
      }
    >
      <DraftAndScheduledPost post={item} isSwiped={item.id === swipedId} setSwipedId={setSwipedId} />
    </Tooltip>
  );

  return (
    <FlatList
      data={posts}
      renderItem={renderRow}
      ItemSeparatorComponent={Separator}
      ListEmptyComponent={empty}
      contentContainerStyle={styles.content}
      testID={testID}
    />
  );
}

function Separator() {
  return <MenuDivider marginTop={0} marginBottom={0} />;
}

const styles = StyleSheet.create({content: {flexGrow: 1}});
