import 'fast-text-encoding';
import 'react-native-get-random-values';
