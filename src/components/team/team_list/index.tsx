import {BottomSheetFlatList} from '@gorhom/bottom-sheet';
import {FlatList, type ListRenderItemInfo, StyleSheet, View} from 'react-native';

import {MenuDivider} from '@/components/menu/menu_divider';
import {Loading} from '@/components/states/loading';
import type {AnyTeam} from '@/utils/fields';

import {TeamListItem, type TeamListItemProps} from './item';

type Props = Omit<TeamListItemProps, 'team'> & {
  teams: readonly AnyTeam[];
  /** Inside a sheet, use the list that scrolls together with it. */
  type?: 'FlatList' | 'BottomSheetFlatList';
  loading?: boolean;
  onEndReached?: () => void;
  separatorAfterFirstItem?: boolean;
  testID?: string;
};

export function TeamList({
  teams,
  type = 'FlatList',
  loading,
  onEndReached,
  separatorAfterFirstItem,
  testID = 'team_list',
  ...row
}: Props) {
  const List = type === 'FlatList' ? FlatList : BottomSheetFlatList;
  const renderTeam = ({item, index}: ListRenderItemInfo<AnyTeam>) => (
    <>
      <TeamListItem {...row} team={item} />
      {separatorAfterFirstItem && index === 0 && (
        <View testID='team_list.separator-0'>
          <MenuDivider marginTop={0} marginBottom={0} />
        </View>
      )}
    </>
  );
  return (
    <List
      data={teams}
      renderItem={renderTeam}
      onEndReached={onEndReached}
      ListFooterComponent={loading ? <Loading color={row.textColor} testID='team_list.loading' /> : null}
      contentContainerStyle={styles.content}
      testID={`${testID}.flat_list`}
    />
  );
}

const styles = StyleSheet.create({content: {marginBottom: 4}});
