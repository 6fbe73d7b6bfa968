import {RefreshControl} from 'react-native';

import type {RefreshProps} from '.';

export function refreshControl({refreshing, onRefresh, offset}: RefreshProps) {
  return <RefreshControl refreshing={refreshing} onRefresh={onRefresh} progressViewOffset={offset} />;
}
