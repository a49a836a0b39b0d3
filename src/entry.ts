import './shell/polyfills';
import 'expo-router/entry';
