/*
 * Adapts the phone's code scanners and its two Bluetooth services to the plugin types. One-off
 * scans are plain forwarded calls, while live sources return a release that the caller must keep
 * in order to stop listening. Bluetooth data arrives as base64 text and is decoded before a
 * listener hears it.
 */
import { bytesOfBase64 } from '../base64'
import { pluginMessage, quietly } from '../pluginError'
import type { Plugins } from '../types'
import { releaseAll, type WithService } from './bridge'

const CONTINUOUS_SCAN = {
  innerScanContinuous: 1,
  keepScanning: 1,
  scanMode: 'continuous',
  vibrate: true,
  disableBeep: true,
}

export const scannerPlugins = (withService: WithService): Partial<Plugins> => ({
  barcodeScanner: withService('BarcodeScanner', ({ action }) => ({ scan: action('scan') })),
  scanner: withService('Scanner', ({ action }) => ({ singleShoot: action('singleShoot') })),
  tavrelQrcodeScan: withService('TavrelQrcodeScan', ({ call, on }) => ({
    innerScan(area, onResult, onError) {
      // Both listeners are in place before the camera is started, so the first result cannot slip
      // past them.
      const release = releaseAll(on('result', onResult), on('error', onError))
      // Not awaited, because the caller needs the release at once; a failed start is therefore
      // told through `onError`, with an empty message if it is no PluginError. The constants are
      // spread last and win over a field of the same name in `area`.
      call('innerScan', { ...area, ...CONTINUOUS_SCAN }).catch((error: unknown) =>
        onError(pluginMessage(error)),
      )
      // Releasing also takes the camera view down. A PluginError from `hideScan` is dropped, as
      // the caller has stopped listening.
      return releaseAll(release, () => void quietly(call('hideScan')))
    },
  })),
  hardwareScanner: withService('HardwareScanner', ({ on }) => ({
    // Listeners get a string whatever the scan head sends: a number 42 is heard as '42', and null
    // as an empty text.
    onCode: (hear) => on('code', (text) => hear(String(text ?? ''))),
  })),
  ble: withService('Ble', ({ action, on }) => ({
    startScan: action('startScan'),
    stopScan: action('stopScan'),
    onDevice: (hear) => on('device', hear),
    connect: action('connect'),
    startNotification: action('startNotification'),
    stopNotification: action('stopNotification'),
    onNotification: (hear) => on<string>('notification', (data) => hear(bytesOfBase64(data))),
    onConnectionLost: (hear) => on('connectionLost', hear),
    onStateChange: (hear) => on('state', hear),
    close: action('close'),
    reset: action('reset'),
  })),
  classicBluetooth: withService('ClassicBluetooth', ({ action, on }) => ({
    openBluetooth: action('openBluetooth'),
    startScan: action('startScan'),
    stopScan: action('stopScan'),
    getDevices: action('getDevices'),
    onNewDevice: (hear) => on('newDevice', hear),
    onStateChange: (hear) => on('state', hear),
    connect: action('connect'),
    disconnect: action('disconnect'),
    subscribe: action('subscribe'),
    onData: (hear) => on<string>('data', (data) => hear(bytesOfBase64(data))),
    onDisconnect: (hear) => on('disconnect', hear),
  })),
})
