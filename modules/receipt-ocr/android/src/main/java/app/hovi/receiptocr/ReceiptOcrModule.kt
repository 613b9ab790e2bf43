package app.hovi.receiptocr

import android.net.Uri
import com.google.mlkit.vision.common.InputImage
import com.google.mlkit.vision.text.Text
import com.google.mlkit.vision.text.TextRecognition
import com.google.mlkit.vision.text.latin.TextRecognizerOptions
import expo.modules.kotlin.Promise
import expo.modules.kotlin.exception.CodedException
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Reads the text lines of a photo on the phone itself. */
class ReceiptOcrModule : Module() {
  private val reader by lazy { TextRecognition.getClient(TextRecognizerOptions.DEFAULT_OPTIONS) }

  override fun definition() = ModuleDefinition {
    Name("ReceiptOcr")

    AsyncFunction("recognize") { uri: String, promise: Promise ->
      val context = appContext.reactContext ?: throw Exceptions.ReactContextLost()
      val photo = InputImage.fromFilePath(context, Uri.parse(uri))
      reader.process(photo)
        .addOnSuccessListener { promise.resolve(linesOf(it, photo)) }
        .addOnFailureListener { promise.reject(CodedException("E_OCR", it.message, it)) }
    }
  }

  /** Each line with its place, in parts of the photo, and the degrees by which it runs clockwise. */
  private fun linesOf(text: Text, photo: InputImage): List<Map<String, Any>> {
    val width = photo.width.toDouble()
    val height = photo.height.toDouble()
    return text.textBlocks.flatMap { it.lines }.map { line ->
      val box = line.boundingBox ?: return@map mapOf<String, Any>("text" to line.text)
      mapOf<String, Any>(
        "text" to line.text,
        "angle" to line.angle.toDouble(),
        "frame" to mapOf(
          "left" to box.left / width,
          "top" to box.top / height,
          "width" to box.width() / width,
          "height" to box.height() / height,
        ),
      )
    }
  }
}
