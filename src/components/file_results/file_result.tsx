import {useRef, useState} from 'react';
import {StyleSheet, View} from 'react-native';

import {useObserved} from '@/database/hooks';
import {observeChannel} from '@/database/queries/channel';
import {useServer} from '@/database/server_context';
import type {FileInfo} from '@/types/file';

import {File} from '../files/file';
import type {MenuRules} from '../files/offers';
import {type Anchor, FileOptions} from './file_options';

type Props = {
  file: FileInfo;
  index: number;
  galleryIdentifier: string;
  rules: MenuRules;
  showsChannel: boolean;
  onPress: (index: number) => void;
  onDownload: () => void;
};

export function FileResult({file, rules, showsChannel, onDownload, ...gallery}: Props) {
  const {database} = useServer();
  const row = useRef<View>(null);
  const [anchor, setAnchor] = useState<Anchor>();
  const channel = useObserved(() => observeChannel(database, file.channel_id ?? ''), [database, file.channel_id]);
  const openMenu = () => row.current?.measureInWindow((x, y, width, height) => setAnchor({x, y, width, height}));
  return (
    <View ref={row} style={styles.row} collapsable={false}>
      <File
        {...gallery}
        {...rules}
        asCard
        showDate
        file={file}
        channelName={showsChannel ? channel?.displayName : undefined}
        onOptionsPress={openMenu}
        optionSelected={Boolean(anchor)}
      />
      {anchor && (
        <FileOptions
          file={file}
          rules={rules}
          anchor={anchor}
          onDownload={onDownload}
          onClose={() => setAnchor(undefined)}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({row: {marginHorizontal: 20}});
