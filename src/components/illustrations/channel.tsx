import {Circle, G, Path} from 'react-native-svg';

import {useTheme} from '@/theme/provider';

import {Bubble, Canvas, Card, Connector, Glow, Lines, Message, PAINT} from './parts';

const SYMBOLS = {
  globe: 'M68.5 19a9.5 9.5 0 1 0 19 0a9.5 9.5 0 1 0-19 0M78 9.5c-6 5-6 14 0 19c6-5 6-14 0-19M69.5 16h17M69.5 22h17',
  lock: 'M72 15.5h12q1.5 0 1.5 1.5v9q0 1.5-1.5 1.5h-12q-1.5 0-1.5-1.5v-9q0-1.5 1.5-1.5M73.5 15.5v-2a4.5 4.5 0 0 1 9 0v2M78 20v3',
};

/** A conversation. The badge tells a public channel from a private one. */
export function ChannelIllustration({badge}: {badge?: keyof typeof SYMBOLS}) {
  const theme = useTheme();
  return (
    <Canvas width={130} height={102}>
      <Glow x={28} y={16} width={86} height={86} />
      <Connector x={2.5} y={13.5} steps='V31H127.5V75H100' />
      <Connector x={2.5} y={71.5} steps='V42H29' />
      <Bubble x={72} y={54} width={50} height={37} fill={PAINT.deepBlue} ink={PAINT.white} tail='right' />
      <Card x={15} y={10} width={70} height={57} outline={1.5} />
      <Path d='M24 66v12l13-12' fill={theme.centerChannelBg} />
      <Path d='M24 67v11l12-11' stroke={theme.centerChannelColor} strokeWidth={1.5} />
      <Message x={24} y={22} length={26} color={theme.buttonBg} />
      <Lines x={25} y={44} lengths={[48, 34]} />
      <G fill={theme.centerChannelColor} opacity={0.32}>
        {[46, 54, 62].map((x) => (
          <Circle key={x} cx={x} cy={76} r={2} />
        ))}
      </G>
      {badge && (
        <G transform='translate(8 0)'>
          <Circle cx={78} cy={19} r={18} fill={theme.buttonBg} />
          <Path d={SYMBOLS[badge]} stroke={theme.buttonColor} strokeWidth={1.4} />
        </G>
      )}
    </Canvas>
  );
}
