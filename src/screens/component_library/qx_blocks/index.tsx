import {useMemo, useState} from 'react';
import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {TextSetting} from '@/components/forms/text_setting';
import {BlockRenderer} from '@/components/qx_blocks/block_renderer';
import type {BlockAction, BlockSetting} from '@/components/qx_blocks/context';
import {SECOND} from '@/constants/durations';
import {ALERT} from '@/constants/live_region';
import {Screens} from '@/constants/screens';
import {showAlert} from '@/platform/alerts';
import {useTheme} from '@/theme/provider';
import {delay} from '@/utils/promises';
import {cutText} from '@/utils/text';

import {Choice} from '../choice';
import {SwitchRow} from './controls';
import {QxBlocksHierarchyEditor} from './hierarchy_editor';
import {FORMAT_IDS, FORMAT_LABELS, type FormatId, parsePayload, sampleOf} from './payloads';
import {getStyles} from './styles';
import {type BlockPath, serializeQxBlocks} from './tree';

const SLOW_ACTION_SECONDS = 5;
const SHOWN_COOKIE_LENGTH = 48;

/** A playground for the formats of interactive messages. Its actions end in an alert and reach no server. */
export function QxBlocksComponentLibrary() {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const [format, setFormat] = useState<FormatId>('qx_blocks');
  const [texts, setTexts] = useState<Partial<Record<FormatId, string>>>({});
  const [selectedPath, setSelectedPath] = useState<BlockPath>([]);
  const [isSlow, setIsSlow] = useState(false);

  const text = texts[format] ?? sampleOf(format);
  const {blocks, error} = useMemo(() => parsePayload(text, format, intl), [text, format, intl]);
  const setting = useMemo(() => playgroundSetting(isSlow), [isSlow]);
  const setText = (typed: string) => setTexts({...texts, [format]: typed});

  function deselecting<Value>(change: (value: Value) => void) {
    return (value: Value) => {
      setSelectedPath([]);
      change(value);
    };
  }

  return (
    <View style={styles.page}>
      <Choice
        label='Payload format'
        values={FORMAT_IDS}
        texts={FORMAT_LABELS}
        value={format}
        onChange={deselecting<FormatId>(setFormat)}
      />
      <TextSetting
        label='JSON'
        value={text}
        onChange={deselecting(setText)}
        multiline
        location={Screens.COMPONENT_LIBRARY}
      />
      {format === 'qx_blocks' && blocks && (
        <QxBlocksHierarchyEditor
          blocks={blocks}
          selectedPath={selectedPath}
          onSelectPath={setSelectedPath}
          onChangeBlocks={(changed) => setText(serializeQxBlocks(changed))}
        />
      )}
      {error ? (
        <Text {...ALERT} style={styles.error}>
          {error}
        </Text>
      ) : null}
      {format !== 'qx_blocks' && blocks?.length === 0 && (
        <Text style={styles.hint}>
          Translation produced no blocks. Check that the JSON matches the selected format and contains supported
          elements.
        </Text>
      )}
      <SwitchRow label={`Simulate slow action (${SLOW_ACTION_SECONDS}s delay)`} value={isSlow} onChange={setIsSlow} />
      {blocks && <BlockRenderer blocks={blocks} setting={setting} />}
    </View>
  );
}

function playgroundSetting(isSlow: boolean): BlockSetting {
  return {
    channelId: 'component_library_channel',
    postId: 'component_library_qx_blocks',
    location: Screens.COMPONENT_LIBRARY,
    async onAction(action) {
      if (isSlow) {
        await delay(SLOW_ACTION_SECONDS * SECOND);
      }
      showAlert('QX blocks action', describe(action));
    },
  };
}

function describe({actionId, selectedOption, cookie, query = {}}: BlockAction): string {
  const lines = [
    `action_id: ${actionId}`,
    selectedOption && `value: ${selectedOption}`,
    cookie && `cookie: ${cutText(cookie, SHOWN_COOKIE_LENGTH)}...`,
    Object.keys(query).length > 0 && `query: ${JSON.stringify(query)}`,
  ];
  return lines.filter(Boolean).join('\n');
}
