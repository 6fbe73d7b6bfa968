import {TabGlyph, type TabIconProps} from '../tabs/icons';

// Not built yet.
export function Home({isFocused}: TabIconProps) {
  return <TabGlyph name='home-variant-outline' isFocused={isFocused} />;
}
