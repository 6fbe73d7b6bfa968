import {FlatList, StyleSheet} from 'react-native';

import {Loading} from '@/components/states/loading';
import type {AnyTeam} from '@/utils/fields';

import {TeamListItem, type TeamListItemProps} from './item';

type Props = Omit<TeamListItemProps, 'team'> & {
  teams: readonly AnyTeam[];
  loading?: boolean;
  onEndReached?: () => void;
  testID?: string;
};

export function TeamList({teams, loading, onEndReached, testID = 'team_list', ...row}: Props) {
  return (
    <FlatList
      data={teams}
      renderItem={({item}) => <TeamListItem {...row} team={item} />}
      onEndReached={onEndReached}
      ListFooterComponent={loading ? <Loading color={row.textColor} testID='team_list.loading' /> : null}
      contentContainerStyle={styles.content}
      testID={`${testID}.flat_list`}
    />
  );
}

const styles = StyleSheet.create({content: {marginBottom: 4}});
