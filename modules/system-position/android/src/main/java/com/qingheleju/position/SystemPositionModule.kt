package com.qingheleju.position

import android.content.Context
import android.location.Location
import android.location.LocationListener
import android.location.LocationManager
import android.os.Bundle
import android.os.Looper
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/**
 * Tells where the phone is as long as somebody listens. It asks Android itself: most phones in
 * mainland China lack Google's services, and expo-location knows no other source.
 */
class SystemPositionModule : Module() {
  private val listener = object : LocationListener {
    override fun onLocationChanged(location: Location) {
      sendEvent(
        "onFix",
        mapOf(
          "latitude" to location.latitude,
          "longitude" to location.longitude,
          "accuracy" to if (location.hasAccuracy()) location.accuracy.toDouble() else null
        )
      )
    }

    // Android 10 and older call these on every listener.
    override fun onProviderEnabled(provider: String) {}

    override fun onProviderDisabled(provider: String) {}

    @Deprecated("Newer systems do not call it.")
    override fun onStatusChanged(provider: String?, status: Int, extras: Bundle?) {}
  }

  private var manager: LocationManager? = null

  override fun definition() = ModuleDefinition {
    Name("SystemPosition")

    Events("onFix")

    OnStartObserving("onFix") { start() }

    OnStopObserving("onFix") { stop() }

    OnDestroy { stop() }
  }

  /** Satellites and the network side by side: indoors only the latter answers. */
  private fun start() {
    val service = appContext.reactContext?.getSystemService(Context.LOCATION_SERVICE)
    val found = service as? LocationManager ?: return
    manager = found
    for (provider in found.getProviders(true)) {
      try {
        found.requestLocationUpdates(provider, 500L, 0f, listener, Looper.getMainLooper())
      } catch (refusal: SecurityException) {
        // The user allows a rough position only, which this source cannot give.
      }
    }
  }

  private fun stop() {
    manager?.removeUpdates(listener)
  }
}
