import {type ReactNode, useEffect, useState} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';

import {VimbraIcon} from '@/components/vimbra_icon';
import {typography} from '@/theme/typography';
import {displayUsername} from '@/utils/user';

import type {CallSession, CurrentCall} from '../../state';

const NOTICE_MS = 2000;

/** `usual` has room for two people with two lines each, so that their captions do not move the page. */
const ROOM = {usual: 136, largest: 208};

type Props = {
  captions: CurrentCall['captions'];
  sessions: Readonly<Record<string, CallSession>>;
  isLandscape: boolean;
};

/** Live captions. Whoever began to speak last stands at the bottom. */
export function Captions({captions, sessions, isLandscape}: Props) {
  const {formatMessage, locale} = useIntl();
  const [isNew, setIsNew] = useState(true);
  const spoken = Object.values(captions);
  const isSilent = spoken.length === 0;
  useEffect(() => {
    const timer = setTimeout(() => setIsNew(false), isSilent ? NOTICE_MS : 0);
    return () => clearTimeout(timer);
  }, [isSilent]);
  return (
    <View style={[styles.column, !isLandscape && {minHeight: ROOM.usual}]} role='log'>
      {isSilent && isNew && (
        <Bubble>
          <VimbraIcon name='closed-caption-outline' size={18} color='#fff' />{' '}
          {formatMessage({id: 'mobile.calls_captions_turned_on', defaultMessage: 'Live captions turned on'})}
        </Bubble>
      )}
      {spoken.map(({captionId, sessionId, text}) => (
        <Bubble key={captionId}>{`(${displayUsername(sessions[sessionId]?.userModel, locale)}) ${text}`}</Bubble>
      ))}
    </View>
  );
}

function Bubble({children}: {children: ReactNode}) {
  return (
    <View style={styles.bubble}>
      <Text style={styles.text}>{children}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  column: {
    alignSelf: 'center',
    width: '90%',
    maxHeight: ROOM.largest,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: 8,
    paddingBottom: 8,
    pointerEvents: 'none',
  },
  bubble: {
    flexShrink: 0,
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: 8,
    backgroundColor: 'rgba(0,0,0,0.8)',
  },
  text: {...typography('Body', 200), textAlign: 'center', color: '#fff'},
});
